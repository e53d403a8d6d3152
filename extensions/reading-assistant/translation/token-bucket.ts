import { Logger } from '../core/logger.ts';
import { PageNotes } from '../core/page-notes.ts';
import { ProfileManager } from './parameter-profiles.ts';
import { acquireStoredLock, releaseStoredLock } from './stored-lock.ts';
import type { TranslationError } from './translation-error.ts';

const LOCK_TIMES = { timeout: 3000, confirmationDelay: 20, retryDelay: 50 };
/** After a pause this long the bucket is full again, whatever its rate. */
const IDLE_MS = 2000;

const FIRST_FREEZE_MS = 15_000;
const LONGEST_FREEZE_MS = 60_000;

export interface TokenBucketState {
  tokens: number;
  /** Milliseconds of the last update. */
  lastRefill: number;
  /** Milliseconds until which no request may go out; 0 when the service is well. */
  blockedUntil: number;
}

export interface TokenResult {
  success: boolean;
  /** Milliseconds after which asking again makes sense. */
  waitTime: number;
}

interface BucketConfig {
  /** Tokens per second. */
  rate: number;
  capacity: number;
}

/**
 * Limits the requests to one service, for all pages together: a request costs a token, and tokens
 * come back at a steady rate. While the service is overloaded nobody gets any.
 */
export class GlobalTokenBucket {
  readonly #service: string;

  constructor(service = 'default') {
    this.#service = service;
  }

  getConfig(): BucketConfig {
    const { request_rate, request_capacity } = ProfileManager.getParamsByEngine(this.#service);
    const capacity = Math.trunc(request_capacity);
    return {
      rate: request_rate > 0 ? request_rate : 0.5,
      capacity: capacity > 0 ? capacity : 1,
    };
  }

  acquireLock(holder: string): Promise<boolean> {
    return acquireStoredLock(lockKey(this.#service), holder, LOCK_TIMES);
  }

  releaseLock(holder: string): void {
    releaseStoredLock(lockKey(this.#service), holder);
  }

  async consume(cost = 1): Promise<TokenResult> {
    const result = await this.#withLock(() => takeTokens(this.#service, cost, this.getConfig()));
    return result ?? { success: false, waitTime: 200 + Math.random() * 100 };
  }

  /** An estimate: it neither waits for the lock nor fills the bucket up after a pause. */
  getAvailableTokens(): number {
    const now = Date.now();
    const config = this.getConfig();
    const state = readState(this.#service, now) ?? createState(config.capacity, now);
    return now < state.blockedUntil ? 0 : refill(state, config, now);
  }

  /** Stops all requests for at least this long. */
  async triggerFreeze(milliseconds: number): Promise<void> {
    await this.#withLock(() => {
      const now = Date.now();
      const state = readState(this.#service, now) ?? createState(0, now);
      const blockedUntil = now + milliseconds;
      if (blockedUntil <= state.blockedUntil) return;
      saveState(this.#service, { ...state, blockedUntil });
      Logger.warn('Network', `触发全局熔断，暂停请求 ${Math.round(milliseconds / 1000)} 秒`);
    });
  }

  /** Gives null when the lock cannot be had. */
  async #withLock<Result>(run: () => Result): Promise<Result | null> {
    const holder = Math.random().toString(36).slice(2);
    if (!(await this.acquireLock(holder))) return null;
    try {
      return run();
    } finally {
      this.releaseLock(holder);
    }
  }
}

function takeTokens(service: string, cost: number, config: BucketConfig): TokenResult {
  const now = Date.now();
  const state = readState(service, now) ?? createState(config.capacity, now);
  if (now < state.blockedUntil) return { success: false, waitTime: state.blockedUntil - now };
  const isIdle = now - state.lastRefill > IDLE_MS;
  const tokens = isIdle ? config.capacity : refill(state, config, now);
  const success = tokens >= cost;
  saveState(service, { ...state, tokens: success ? tokens - cost : tokens, lastRefill: now });
  return { success, waitTime: success ? 0 : ((cost - tokens) / config.rate) * 1000 };
}

function refill(
  { tokens, lastRefill }: TokenBucketState,
  { rate, capacity }: BucketConfig,
  now: number,
): number {
  return Math.min(capacity, tokens + ((now - lastRefill) / 1000) * rate);
}

function readState(service: string, now: number): TokenBucketState | null {
  const state = PageNotes.read<TokenBucketState | null>(stateKey(service), null);
  // After the clock was set back, old times would keep the service blocked for as long.
  return state && state.lastRefill <= now
    ? { ...state, blockedUntil: state.blockedUntil ?? 0 }
    : null;
}

function createState(tokens: number, now: number): TokenBucketState {
  return { tokens, lastRefill: now, blockedUntil: 0 };
}

function saveState(service: string, state: TokenBucketState): void {
  PageNotes.write(stateKey(service), state);
}

function stateKey(service: string): string {
  return `ao3_token_bucket_${service}`;
}

function lockKey(service: string): string {
  return `ao3_rate_limit_lock_${service}`;
}

/** One service's gate: hands out its tokens and closes it for a while when the service is overloaded. */
export class ResourceManager {
  readonly #service: string;
  readonly #bucket: GlobalTokenBucket;
  #consecutiveErrors = 0;

  constructor(service: string) {
    this.#service = service;
    this.#bucket = new GlobalTokenBucket(service);
  }

  async acquireToken(): Promise<TokenResult> {
    const result = await this.#bucket.consume();
    if (result.success) this.#consecutiveErrors = Math.max(0, this.#consecutiveErrors - 1);
    return result;
  }

  getAvailableTokens(): number {
    return this.#bucket.getAvailableTokens();
  }

  getCapacity(): number {
    return this.#bucket.getConfig().capacity;
  }

  reportError({ type, message }: Pick<TranslationError, 'type' | 'message'>): void {
    if (type === 'rate_limit' || type === 'auth_error') return;
    if (type !== 'server_overloaded' && !message.includes('503')) return;
    this.#consecutiveErrors++;
    const freeze = FIRST_FREEZE_MS * 1.5 ** (this.#consecutiveErrors - 1);
    const freezeTimeMs = Math.floor(Math.min(freeze, LONGEST_FREEZE_MS) + Math.random() * 2000);
    Logger.warn('Network', `[${this.#service}] 触发动态全局熔断`, {
      errorType: type,
      consecutiveErrors: this.#consecutiveErrors,
      freezeTimeMs,
    });
    void this.#bucket.triggerFreeze(freezeTimeMs);
  }
}

import { Logger } from '../core/logger.ts';
import { sleep } from '../core/timing.ts';
import { KeyBlacklistManager } from './api-keys.ts';
import {
  throwIfCancelled,
  TranslationError,
  type TranslationErrorType,
} from './translation-error.ts';
import type { CancellationCheck } from './types.ts';

export interface RetryOptions {
  /** How often an ordinary failure is tried in all. */
  maxRetries?: number;
  isCancelled?: CancellationCheck;
  /** Hears of a failure before the wait that follows it. */
  onRetryFailure?: (failure: TranslationError, attempt: number) => void;
  /** The service, for the log. */
  engineName?: string;
  /** Trace id. */
  reqId?: string;
}

/** A text that was refused is refused again. */
const POINTLESS_TO_REPEAT: TranslationErrorType[] = [
  'fatal_error',
  'user_cancelled',
  'content_error',
];
const MOST_DEAD_KEYS = 20;
const LONGEST_STEP_MS = 200;

const DEFAULT_BASE_DELAY_MS = 2000;
const BASE_DELAYS_MS: Partial<Record<TranslationErrorType, number>> = { server_overloaded: 10_000 };

export const RetryManager = {
  /**
   * Runs `task` until it succeeds or going on is pointless. A failure that another API key may mend
   * does not use up a try.
   */
  async execute<Result>(
    task: (attempt: number) => Promise<Result>,
    { maxRetries = 3, isCancelled, onRetryFailure, engineName, reqId }: RetryOptions = {},
  ): Promise<Result> {
    let attempt = 0;
    let deadKeys = 0;
    for (;;) {
      throwIfCancelled(isCancelled);
      let failure: TranslationError;
      try {
        return await task(attempt);
      } catch (error) {
        failure = toTranslationError(error);
      }
      const keyFailure = takeKeyOutOfUse(failure);
      if (keyFailure === 'dead') deadKeys++;
      if (failure.type && POINTLESS_TO_REPEAT.includes(failure.type)) throw failure;
      if (deadKeys > MOST_DEAD_KEYS) {
        throw new TranslationError('API Key 轮询次数过多，所有 Key 均已失效。', {
          type: 'fatal_error',
          cause: failure,
        });
      }
      if (!keyFailure) attempt++;
      if (attempt >= maxRetries) throw describeLastFailure(failure, maxRetries);

      let delay: number;
      if (failure.type === 'all_keys_cooling') {
        delay = (failure.retryAfterMs ?? 0) + 500;
        Logger.warn(
          'Translation',
          `[${engineName}] 所有 Key 均在冷却，等待 ${delay}ms`,
          null,
          reqId,
        );
      } else {
        onRetryFailure?.(failure, attempt);
        delay = keyFailure ? 200 + Math.random() * 300 : getBackOff(failure, attempt);
        const message = `[${engineName}] 请求失败，准备重试 (Attempt: ${attempt}/${maxRetries})`;
        const data = { reason: failure.message, delayMs: delay };
        Logger.warn('Translation', message, data, reqId);
      }
      await cancellableSleep(delay, isCancelled);
    }
  },
};

/** Waits in short steps, so that a cancellation ends it soon. */
export async function cancellableSleep(
  milliseconds: number,
  isCancelled?: CancellationCheck,
): Promise<void> {
  for (let rest = milliseconds; rest > 0; rest -= LONGEST_STEP_MS) {
    throwIfCancelled(isCancelled);
    await sleep(Math.min(LONGEST_STEP_MS, rest));
  }
}

/** An error of the program itself counts as an ordinary failure. */
function toTranslationError(error: unknown): TranslationError {
  if (error instanceof TranslationError) return error;
  const message = error instanceof Error ? error.message : String(error);
  return new TranslationError(message, { cause: error });
}

/** Tells what became of the failure's API key, if the key was to blame. */
function takeKeyOutOfUse({ type, originalType, usedKey, message }: TranslationError) {
  if (!usedKey) return null;
  if (type === 'auth_error' || originalType === 'auth_error') {
    KeyBlacklistManager.markDead(usedKey, message);
    return 'dead';
  }
  if (type !== 'rate_limit') return null;
  KeyBlacklistManager.markRateLimited(usedKey, message);
  return 'limited';
}

function describeLastFailure(failure: TranslationError, maxRetries: number): TranslationError {
  if (failure.type !== 'all_keys_cooling') return failure;
  const message = `所有 API Key 均频繁触发限流，重试 ${maxRetries} 次后放弃。`;
  return new TranslationError(KeyBlacklistManager.addLastRefusal(message), {
    type: 'rate_limit',
    cause: failure,
  });
}

function getBackOff({ type }: TranslationError, attempt: number): number {
  const base = (type && BASE_DELAYS_MS[type]) ?? DEFAULT_BASE_DELAY_MS;
  return Math.floor(base * 2 ** attempt + Math.random() * 1000);
}

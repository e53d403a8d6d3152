import { Logger } from '../core/logger.ts';
import { API_KEY_GUIDE_ADDRESS } from './service-endpoints.ts';
import { acquireStoredLock, releaseStoredLock } from './stored-lock.ts';
import { TranslationError } from './translation-error.ts';
import type { ProviderRecord } from './types.ts';

export interface ApiKeySelection {
  /** Empty for a user's own service that needs none. */
  key: string;
  index: number;
  totalKeys: number;
}

const BAN_DURATION_429 = 10_000;
const LOCK_TIMES = { timeout: 5000, confirmationDelay: 50, retryDelay: 100 };

/** The keys that this page has found unusable. Every new page starts with all of them usable. */
export const KeyBlacklistManager = {
  /** Key → milliseconds until which it is out of use; a dead key has Infinity. */
  bannedUntil: new Map<string, number>(),
  /** What the service said when it last refused a key. */
  lastRefusal: '',

  markDead(key: string, refusal = ''): void {
    this.bannedUntil.set(key, Infinity);
    this.lastRefusal = refusal;
    const keyMasked = maskKey(key);
    Logger.warn('Network', 'API Key 已失效 (401/402/403)，本次页面生命周期内不再使用', {
      keyMasked,
    });
  },

  markRateLimited(key: string, refusal = ''): void {
    this.bannedUntil.set(key, Date.now() + BAN_DURATION_429);
    this.lastRefusal = refusal;
    Logger.warn('Network', 'API Key 触发限流 (429)，冻结 10 秒', { keyMasked: maskKey(key) });
  },

  getStatus(key: string): 'ACTIVE' | 'COOLING' | 'DEAD' {
    const bannedUntil = this.bannedUntil.get(key) ?? 0;
    if (bannedUntil === Infinity) return 'DEAD';
    return bannedUntil > Date.now() ? 'COOLING' : 'ACTIVE';
  },

  reviveDeadKeys(): void {
    for (const [key, bannedUntil] of this.bannedUntil) {
      if (bannedUntil === Infinity) this.bannedUntil.delete(key);
    }
  },

  addLastRefusal(message: string): string {
    return this.lastRefusal ? `${message}\n\n${this.lastRefusal}` : message;
  },
};

/** Enough to tell keys apart. Of a short key that would be too much. */
function maskKey(key: string): string {
  return key.length < 16 ? '...' : `${key.slice(0, 8)}...`;
}

/** Hands out a service's keys in turn, to all pages together. */
export async function _getApiKeyForService(provider: ProviderRecord): Promise<ApiKeySelection> {
  noticeChange(provider);
  const { id, name, isCustom } = provider;
  const keys = GM_getValue<string[]>(`${id}_keys_array`, []);
  if (keys.length === 0) {
    if (isCustom) return { key: '', index: 0, totalKeys: 0 };
    throw new TranslationError(
      `请在设置面板中为 ${name} 设置至少一个 API Key 。各项翻译服务的 API Key 获取地址：${API_KEY_GUIDE_ADDRESS}`,
      { type: 'fatal_error' },
    );
  }
  const lock = `${id}_key_lock`;
  const holder = `lock_${Date.now()}_${Math.random()}`;
  if (!(await acquireStoredLock(lock, holder, LOCK_TIMES))) {
    throw new TranslationError(`获取 ${name} API Key 的操作锁超时，请稍后重试。`);
  }
  try {
    return takeNextKey(id, name, keys);
  } finally {
    releaseStoredLock(lock, holder);
  }
}

/** The service as it was set when a key was last asked for. */
let lastSettings: string | undefined;

/** Other settings give dead keys a new chance: the account may lack another model alone. */
function noticeChange(provider: ProviderRecord): void {
  const settings = JSON.stringify(provider);
  if (lastSettings && settings !== lastSettings) KeyBlacklistManager.reviveDeadKeys();
  lastSettings = settings;
}

function takeNextKey(id: string, name: string, keys: string[]): ApiKeySelection {
  const indexKey = `${id}_key_index`;
  const start = GM_getValue(indexKey, 0) % keys.length;
  const inTurn = [...keys.keys()].map((offset) => (start + offset) % keys.length);
  const index = inTurn.find((i) => KeyBlacklistManager.getStatus(keys[i]!) === 'ACTIVE');
  if (index === undefined) throw describeUnusableKeys(name, keys);
  GM_setValue(indexKey, (index + 1) % keys.length);
  Logger.info('Network', `API Key 调度: ${name}`, { keyIndex: index + 1 });
  return { key: keys[index]!, index, totalKeys: keys.length };
}

function describeUnusableKeys(name: string, keys: string[]): TranslationError {
  const firstUsable = Math.min(...keys.map((key) => KeyBlacklistManager.bannedUntil.get(key) ?? 0));
  if (firstUsable === Infinity) {
    const message = `所有 ${name} 的 API Key 均已失效，请检查更新。`;
    return new TranslationError(KeyBlacklistManager.addLastRefusal(message), {
      type: 'fatal_error',
    });
  }
  return new TranslationError('所有 API Key 均处于限流冷却中', {
    type: 'all_keys_cooling',
    retryAfterMs: Math.max(0, firstUsable - Date.now()),
  });
}

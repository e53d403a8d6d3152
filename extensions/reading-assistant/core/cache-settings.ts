import { Setting } from './setting.ts';
import { amount, flag } from './value-guards.ts';

/** How long translations are kept, by the names that a backup file gives them. */
export const cacheSettings = {
  autoCleanupEnabled: new Setting('ao3_cache_auto_cleanup_enabled', true, flag),
  maxItems: new Setting('ao3_cache_max_items', 100_000, amount),
  maxDays: new Setting('ao3_cache_max_days', 30, amount),
};

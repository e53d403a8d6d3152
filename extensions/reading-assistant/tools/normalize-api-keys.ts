import { Logger } from '../core/logger.ts';
import { splitApiKeys } from '../core/split-api-keys.ts';
import { CUSTOM_SERVICES_LIST_KEY, engineMenuConfig } from '../translation/services.ts';
import type { CustomService } from '../translation/types.ts';

/** Makes every service's list of keys match the text that the user typed. */
export function normalizeAllApiKeys(): void {
  const builtIn = Object.keys(engineMenuConfig).filter(
    (id) => engineMenuConfig[id]?.requiresApiKey,
  );
  const custom = GM_getValue<CustomService[]>(CUSTOM_SERVICES_LIST_KEY, []).map(({ id }) => id);
  for (const id of [...builtIn, ...custom]) {
    const text = GM_getValue(`${id}_keys_string`);
    if (typeof text === 'string') GM_setValue(`${id}_keys_array`, splitApiKeys(text));
  }
  Logger.info('System', 'API Keys 格式化校验完成');
}

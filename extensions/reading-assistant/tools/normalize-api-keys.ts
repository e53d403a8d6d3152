import { Logger } from '../core/logger.ts';
import { splitApiKeys } from '../core/split-api-keys.ts';
import { engineMenuConfig, getCustomServices } from '../translation/services.ts';

/** Makes every service's list of keys match the text that the user typed. */
export function normalizeAllApiKeys(): void {
  const builtIn = Object.keys(engineMenuConfig).filter(
    (id) => engineMenuConfig[id]?.requiresApiKey,
  );
  for (const id of [...builtIn, ...getCustomServices().map((service) => service.id)]) {
    const text = GM_getValue(`${id}_keys_string`);
    if (typeof text !== 'string') continue;
    const keys = splitApiKeys(text);
    const isCurrent = JSON.stringify(keys) === JSON.stringify(GM_getValue(`${id}_keys_array`));
    // Another tab may just have saved new keys, which an unneeded write would undo.
    if (!isCurrent) GM_setValue(`${id}_keys_array`, keys);
  }
  Logger.info('System', 'API Keys 格式化校验完成');
}

import { Logger } from '../core/logger.ts';
import { splitApiKeys } from '../core/split-api-keys.ts';
import { CUSTOM_SERVICES_LIST_KEY, engineMenuConfig } from '../translation/services.ts';
import type { CustomService } from '../translation/types.ts';

/** Makes every service's list of keys match the text that the user typed. */
export function normalizeAllApiKeys(): void {
  const builtIn = Object.keys(engineMenuConfig).filter(
    (id) => engineMenuConfig[id]?.requiresApiKey,
  );
  for (const id of [...builtIn, ...listCustomServices()]) {
    const text = GM_getValue(`${id}_keys_string`);
    if (typeof text === 'string') GM_setValue(`${id}_keys_array`, splitApiKeys(text));
  }
  Logger.info('System', 'API Keys 格式化校验完成');
}

function listCustomServices(): string[] {
  const services = GM_getValue<(CustomService | null)[] | null>(CUSTOM_SERVICES_LIST_KEY, null);
  return Array.isArray(services) ? services.flatMap((service) => service?.id ?? []) : [];
}

import { generalSettings } from '../../core/general-settings.ts';
import { splitApiKeys } from '../../core/split-api-keys.ts';
import {
  ACTIVE_MODEL_PREFIX_KEY,
  CUSTOM_SERVICES_LIST_KEY,
  getCustomServices,
  getValidEngineName,
  LAST_SECTION_PREFIX_KEY,
} from '../../translation/services.ts';
import type { CustomService } from '../../translation/types.ts';

export function getServiceName({ name }: CustomService): string {
  return name || '未命名服务';
}

export function getCustomService(id: string | undefined): CustomService | undefined {
  return getCustomServices().find((service) => service.id === id);
}

export function addCustomService(values: Omit<CustomService, 'id'>): CustomService {
  const service = { ...values, id: `custom_${Date.now()}` };
  GM_setValue(CUSTOM_SERVICES_LIST_KEY, [...getCustomServices(), service]);
  return service;
}

/** False when the service has been deleted meanwhile. */
export function updateCustomService(id: string, change: Partial<CustomService>): boolean {
  const services = getCustomServices();
  const index = services.findIndex((service) => service.id === id);
  if (index < 0) return false;
  GM_setValue(CUSTOM_SERVICES_LIST_KEY, services.with(index, { ...services[index]!, ...change }));
  return true;
}

/** A chosen model that is not among them gives way to the first. */
export function updateModels(id: string, models: string[], modelsRaw: string): boolean {
  const activeModelKey = ACTIVE_MODEL_PREFIX_KEY + id;
  // Without any, the service is asked for a list, which may hold it.
  const isGone = models.length > 0 && !models.includes(GM_getValue(activeModelKey, ''));
  if (isGone) GM_deleteValue(activeModelKey);
  return updateCustomService(id, { models, modelsRaw });
}

export function deleteCustomService(id: string): void {
  const others = getCustomServices().filter((service) => service.id !== id);
  GM_setValue(CUSTOM_SERVICES_LIST_KEY, others);
  for (const name of ['keys_string', 'keys_array', 'key_index']) GM_deleteValue(`${id}_${name}`);
  GM_deleteValue(ACTIVE_MODEL_PREFIX_KEY + id);
  GM_deleteValue(LAST_SECTION_PREFIX_KEY + id);
  if (getValidEngineName() === id) chooseDefaultService();
}

/** Removes the services in which nothing is left. */
export function cleanupAllEmptyCustomServices(): void {
  const services = getCustomServices();
  const kept = services.filter(
    ({ id, name, url, models }) =>
      name?.trim() || url?.trim() || models?.length || getApiKeyText(id).trim(),
  );
  if (kept.length === services.length) return;
  GM_setValue(CUSTOM_SERVICES_LIST_KEY, kept);
  const chosen = getValidEngineName();
  if (chosen.startsWith('custom_') && !kept.some(({ id }) => id === chosen)) chooseDefaultService();
}

export function chooseDefaultService(): void {
  generalSettings.service.save(generalSettings.service.fallback);
}

/** "默认" with the smallest number that no name begins with. */
export function createServiceName(): string {
  const taken = getCustomServices().map(({ name }) => Number(/^默认 (\d+)/.exec(name ?? '')?.[1]));
  let number = 1;
  while (taken.includes(number)) number++;
  return `默认 ${number}`;
}

/** The keys of any service as they were typed. */
export function getApiKeyText(service: string): string {
  return GM_getValue(`${service}_keys_string`, '');
}

/** They hold from the next request on, which uses the first of them. */
export function saveApiKeys(service: string, text: string): void {
  GM_setValue(`${service}_keys_string`, text);
  GM_setValue(`${service}_keys_array`, splitApiKeys(text));
  GM_deleteValue(`${service}_key_index`);
}

export function getFirstApiKey(service: string): string {
  return GM_getValue<string[]>(`${service}_keys_array`, [])[0]?.trim() ?? '';
}

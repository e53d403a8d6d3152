/** How units find the translations that they had before. */
import {
  buildStableCacheKey,
  type CacheKeyService,
  type CacheKeyUnit,
  getLightweightCacheContext,
  getScopeId,
  SHORT_TEXT_CONTEXT_THRESHOLD,
} from '../core/cache-key.ts';
import { TranslationCacheDB } from '../core/translation-cache.ts';
import { settleGlossaryVersion } from './glossary/rule-cache.ts';
import { getTargetLanguage } from './languages.ts';
import { ProfileManager } from './parameter-profiles.ts';
import { getProviderById, getValidEngineName } from './services.ts';
import { sanitizeForTranslation } from './translatable-markup.ts';

/** Records that are in use are refreshed at most once in this time. */
const REFRESH_INTERVAL_MS = 24 * 60 * 60 * 1000;

export interface SourceUnit {
  element: Element;
  /** The element as it was at the start: the page may change it while the service works. */
  copy: Element;
  /** What its cache key says of the unit itself; `text` lacks the parts that are not translated. */
  origin: Omit<CacheKeyUnit, 'toLang'>;
  cacheKey: string;
}

/** What the reader can change while a translation is under way. */
export interface TranslationSettings {
  toLang: string;
  service: CacheKeyService;
}

/** Gives what needs no service. */
export async function findCachedTranslations(
  elements: Element[],
  fromLang: string,
): Promise<Map<Element, string>> {
  return findCached(await describeUnits(elements, fromLang, readSettings()));
}

export function readSettings(): TranslationSettings {
  const id = getValidEngineName();
  return {
    toLang: getTargetLanguage(),
    service: {
      id,
      provider: getProviderById(id),
      params: ProfileManager.getParamsByEngine(id),
    },
  };
}

export async function describeUnits(
  elements: Element[],
  fromLang: string,
  settings: TranslationSettings,
): Promise<SourceUnit[]> {
  // At once: the page may change them.
  const units = elements.map((element) => {
    const copy = element.cloneNode(true) as Element;
    const isShort = element.textContent.trim().length < SHORT_TEXT_CONTEXT_THRESHOLD;
    const context = isShort ? getLightweightCacheContext(element) : null;
    const text = sanitizeForTranslation(copy);
    return { element, copy, origin: { text, fromLang, scopeId: getScopeId(element), context } };
  });
  // All keys hold it.
  await settleGlossaryVersion();
  return Promise.all(
    units.map(async (unit) => ({ ...unit, cacheKey: await buildCacheKey(unit.origin, settings) })),
  );
}

export function buildCacheKey(
  origin: SourceUnit['origin'],
  { toLang, service }: TranslationSettings,
): Promise<string> {
  return buildStableCacheKey({ ...origin, toLang }, service);
}

export async function findCached(units: SourceUnit[]): Promise<Map<Element, string>> {
  const lastRefresh = Date.now() - REFRESH_INTERVAL_MS;
  const records = await TranslationCacheDB.get(units.map(({ cacheKey }) => cacheKey));
  const found = new Map<Element, string>();
  const aged: string[] = [];
  for (const [index, { element, cacheKey }] of units.entries()) {
    const record = records[index];
    if (!record?.translatedText) continue;
    found.set(element, record.translatedText);
    if (record.timestamp < lastRefresh) aged.push(cacheKey);
  }
  if (aged.length > 0) void TranslationCacheDB.updateTimestamps(aged);
  return found;
}

/**
 * The way of a batch of units through translation:
 *
 *   look up in the cache ── found ──────────────────────────────────────→ result
 *        └─ hide glossary terms → ask the service → check its reply
 *             └─ put the terms back → clean → correct → sanitise → cache → result
 *
 * A batch is translated as a whole or fails as a whole; whoever drives the pipeline may then ask
 * again for its halves.
 */
import {
  buildStableCacheKey,
  getLightweightCacheContext,
  getScopeId,
  SHORT_TEXT_CONTEXT_THRESHOLD,
} from '../core/cache-key.ts';
import { DEFAULT_CONFIG } from '../core/defaults.ts';
import { Logger } from '../core/logger.ts';
import { sha256 } from '../core/sha256.ts';
import { TimeSlicer } from '../core/timing.ts';
import { TranslationCacheDB, type TranslationCacheRecord } from '../core/translation-cache.ts';
import { AdvancedTranslationCleaner } from '../core/translation-cleaner.ts';
import { applyPostTranslationReplacements } from './post-replacement.ts';
import { getPreparedGlossaryRules } from './glossary-rules.ts';
import { _preprocessParagraph } from './glossary-matching.ts';
import { sanitizeMarkup } from './markup-sanitizer.ts';
import { ProfileManager } from './parameter-profiles.ts';
import { PlaceholderManager } from './placeholders.ts';
import { requestRemoteTranslation } from './remote-translation.ts';
import { checkPlaceholders, readTranslations } from './reply-reading.ts';
import { getProviderById, getValidEngineName } from './services.ts';
import { sanitizeForTranslation } from './translatable-markup.ts';
import { TextNormalizer } from './text-normalizer.ts';
import { throwIfCancelled } from './translation-error.ts';
import type {
  CancellationCheck,
  LanguageModelReply,
  ServiceReply,
  TranslateOptions,
  UnitResult,
} from './types.ts';

/** Records that are in use are refreshed at most once in this time. */
const REFRESH_INTERVAL_MS = 24 * 60 * 60 * 1000;

/** A line that only parts two passages. */
const SEPARATOR = /^\s*[-—*~<>=.]{3,}\s*$/;

interface Unit {
  element: Element;
  /** Its inner markup without the parts that are not translated. */
  source: string;
  cacheKey: string;
}

/** Gives the result of every element, in order. */
export async function translateParagraphs(
  paragraphs: Element[] | null | undefined,
  options: TranslateOptions = {},
): Promise<Map<Element, UnitResult>> {
  throwIfCancelled(options.isCancelled);
  const elements = paragraphs ?? [];
  const separators = new Map(
    elements.filter(isSeparator).map((element) => [element, sanitizeForTranslation(element)]),
  );
  const texts = elements.filter((element) => !separators.has(element));
  const translations = texts.length > 0 ? await translateAll(texts, options) : [];
  const contents = new Map([...separators, ...translations]);
  return new Map(elements.map((element) => [element, toResult(contents.get(element))]));
}

function isSeparator(element: Element): boolean {
  return element.tagName === 'HR' || SEPARATOR.test(element.textContent);
}

function toResult(translation: string | undefined): UnitResult {
  return translation === undefined
    ? { status: 'error', content: '底层异常：翻译结果丢失' }
    : { status: 'success', content: translation };
}

/** Leaves out what could not be translated. */
async function translateAll(
  elements: Element[],
  options: TranslateOptions,
): Promise<Map<Element, string>> {
  const { isCancelled, knownFromLang, reqId = 'Unknown' } = options;
  const service = getValidEngineName();
  const units = await describeUnits(elements, service, knownFromLang || 'auto');
  const translations = await findCached(units);
  const missing = units.filter(({ element }) => !translations.has(element));
  if (missing.length === 0) {
    const data = { service, count: units.length, cacheHits: translations.size };
    Logger.info('Translation', '任务完成 (命中缓存)', data, reqId);
  } else {
    const translated = await translateMissing(missing, service, translations.size, options);
    for (const [element, translation] of translated) translations.set(element, translation);
  }
  throwIfCancelled(isCancelled);
  return translations;
}

function describeUnits(elements: Element[], service: string, fromLang: string): Promise<Unit[]> {
  const toLang = GM_getValue('to_lang', DEFAULT_CONFIG.GENERAL.to_lang);
  const cacheService = {
    id: service,
    provider: getProviderById(service),
    params: ProfileManager.getParamsByEngine(service),
  };
  return Promise.all(
    elements.map(async (element) => {
      const source = sanitizeForTranslation(element);
      const isShort = element.textContent.trim().length < SHORT_TEXT_CONTEXT_THRESHOLD;
      const context = isShort ? getLightweightCacheContext(element) : null;
      const keyUnit = { text: source, fromLang, toLang, scopeId: getScopeId(element), context };
      return { element, source, cacheKey: await buildStableCacheKey(keyUnit, cacheService) };
    }),
  );
}

async function findCached(units: Unit[]): Promise<Map<Element, string>> {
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

async function translateMissing(
  units: Unit[],
  service: string,
  cacheHits: number,
  options: TranslateOptions,
): Promise<Map<Element, string>> {
  const { isCancelled, reqId = 'Unknown' } = options;
  const placeholders = new PlaceholderManager();
  const copies = await protectTerms(units, placeholders, isCancelled);
  const data = {
    service,
    count: units.length,
    placeholders: placeholders.placeholders.size,
    cacheHits,
    cacheMisses: units.length,
  };
  Logger.info('Translation', '任务开始', data, reqId);
  const reply = await requestRemoteTranslation(copies, options);
  logReply(reply, { service, count: units.length, reqId });
  const texts = readTranslations(reply, units.length, placeholders);
  checkPlaceholders(reply, copies, placeholders, { service, traceId: reqId });
  return finishAndCache(units, texts, placeholders, isCancelled);
}

/** Gives copies of the units, ready to be sent. */
async function protectTerms(
  units: Unit[],
  placeholders: PlaceholderManager,
  isCancelled: CancellationCheck | undefined,
): Promise<Element[]> {
  const rules = await getPreparedGlossaryRules();
  const copies: Element[] = [];
  TimeSlicer.reset();
  for (const { element } of units) {
    throwIfCancelled(isCancelled);
    const copy = _preprocessParagraph(element, rules, placeholders);
    TextNormalizer.normalizeNode(copy);
    copies.push(copy);
    await TimeSlicer.yieldIfNeeded();
  }
  return copies;
}

async function finishAndCache(
  units: Unit[],
  texts: string[],
  placeholders: PlaceholderManager,
  isCancelled: CancellationCheck | undefined,
): Promise<Map<Element, string>> {
  const translations = new Map<Element, string>();
  const records: TranslationCacheRecord[] = [];
  TimeSlicer.reset();
  for (const [index, unit] of units.entries()) {
    throwIfCancelled(isCancelled);
    const translatedText = finishTranslation(texts[index] ?? '', unit, placeholders);
    if (translatedText === '') continue;
    translations.set(unit.element, translatedText);
    const textHash = await sha256(unit.source);
    records.push({ hashKey: unit.cacheKey, textHash, translatedText, timestamp: Date.now() });
    await TimeSlicer.yieldIfNeeded();
  }
  await TranslationCacheDB.put(records);
  return translations;
}

function finishTranslation(
  text: string,
  { element, source }: Unit,
  placeholders: PlaceholderManager,
): string {
  if (text === '') return '';
  const restored = keepQuotesInTags(placeholders.restore(text).trim() || source);
  // Cleaning removes a line such as "Note: …", even where the work itself says so.
  const cleaned = AdvancedTranslationCleaner.clean(restored) || restored;
  return sanitizeMarkup(applyPostTranslationReplacements(cleaned), element).trim();
}

/** Cleaning turns "&quot;" into a plain quote, which would end an attribute; "&#34;" it leaves. */
function keepQuotesInTags(markup: string): string {
  return markup.replace(/<[^<>]+>/g, (tag) => tag.replaceAll('&quot;', '&#34;'));
}

function logReply(
  reply: ServiceReply,
  { service, count, reqId }: { service: string; count: number; reqId: string },
): void {
  const meta: Partial<LanguageModelReply['meta']> = reply.meta;
  const { durationMs, model, promptTokens, completionTokens } = meta;
  const duration = `${durationMs ?? 0}ms`;
  const usage = promptTokens ? `${promptTokens} -> ${completionTokens}` : 'N/A';
  Logger.info('Translation', '翻译解析成功', { duration, model: model ?? 'N/A', usage }, reqId);
  if (reply.reasoning.trim() === '') return;
  console.groupCollapsed(`[Reasoning] [${reqId}] Thought Process`);
  const facts = { traceId: reqId, service, model, count, duration };
  console.log(`Basic Info:\n${JSON.stringify(facts, null, 2)}`);
  console.log(`Thought Content:\n${reply.reasoning}`);
  console.groupEnd();
}

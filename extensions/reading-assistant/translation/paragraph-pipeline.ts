/**
 * The way of a batch of units through translation:
 *
 *   look up in the cache ── found ──────────────────────────────────────→ result
 *        └─ hide glossary terms → ask the service → check its reply
 *             └─ put the terms back → clean → sanitise → correct → cache → result
 *
 * A batch is translated as a whole or fails as a whole; whoever drives the pipeline may then ask
 * again for its halves.
 */
import { Logger } from '../core/logger.ts';
import { sha256 } from '../core/sha256.ts';
import { sleep, TimeSlicer } from '../core/timing.ts';
import { TranslationCacheDB, type TranslationCacheRecord } from '../core/translation-cache.ts';
import { AdvancedTranslationCleaner } from '../core/translation-cleaner.ts';
import {
  buildCacheKey,
  describeUnits,
  findCached,
  readSettings,
  type SourceUnit,
} from './cached-translations.ts';
import { noticeStreak } from './failure-streak.ts';
import { _preprocessParagraph } from './glossary/glossary-matching.ts';
import { getPreparedGlossaryRules } from './glossary/rule-cache.ts';
import { escapeTextBrackets, sanitizeMarkup, unescapeTags } from './markup-sanitizer.ts';
import { PlaceholderManager } from './placeholders.ts';
import { type Correction, correctTexts, readCorrections } from './post-replacement.ts';
import { requestRemoteTranslation } from './remote-translation.ts';
import { checkPlaceholders, readTranslations } from './reply-reading.ts';
import { isSeparator } from './separators.ts';
import { TextNormalizer } from './text-normalizer.ts';
import { sanitizeForTranslation } from './translatable-markup.ts';
import { throwIfCancelled } from './translation-error.ts';
import type {
  CancellationCheck,
  LanguageModelReply,
  ServiceReply,
  TranslateOptions,
  UnitResult,
} from './types.ts';

/** That of a unit which the service left out. */
export const MISSING_RESULT: UnitResult = { status: 'error', content: '底层异常：翻译结果丢失' };

interface RequestUnderWay {
  end: Promise<unknown>;
  /** True once the run that sent it was paused or cleared. */
  isAbandoned: CancellationCheck;
}

/** The requests that services are working at, by the cache keys of their units. */
const underWay = new Map<string, RequestUnderWay>();
/** The request of an ended run is paid for, but it may also hang. */
const LONGEST_WAIT_FOR_ABANDONED_MS = 20_000;

/** Gives the result of every element, in order. */
export async function translateParagraphs(
  elements: Element[],
  options: TranslateOptions = {},
): Promise<Map<Element, UnitResult>> {
  throwIfCancelled(options.isCancelled);
  const separators = new Map(
    elements.filter(isSeparator).map((element) => [element, sanitizeForTranslation(element)]),
  );
  const texts = elements.filter((element) => !separators.has(element));
  const translations = texts.length > 0 ? await translateAll(texts, options) : [];
  const contents = new Map([...separators, ...translations]);
  return new Map(elements.map((element) => [element, toResult(contents.get(element))]));
}

function toResult(translation: string | undefined): UnitResult {
  return translation === undefined ? MISSING_RESULT : { status: 'success', content: translation };
}

/** Leaves out what could not be translated. */
async function translateAll(
  elements: Element[],
  options: TranslateOptions,
): Promise<Map<Element, string>> {
  const settings = readSettings();
  const units = await describeUnits(elements, options.knownFromLang || 'auto', settings);
  // A run that was paused leaves its request behind. The next one finds the answer in the cache.
  const groups = Map.groupBy(units, ({ cacheKey }) => underWay.get(cacheKey));
  const translations = await Promise.all(
    Array.from(groups, async ([request, group]) => {
      if (request) await waitForAnswer(request);
      throwIfCancelled(options.isCancelled);
      return translateGroup(group, settings.service.id, options);
    }),
  );
  throwIfCancelled(options.isCancelled);
  return new Map(translations.flatMap((group) => [...group]));
}

async function waitForAnswer({ end, isAbandoned }: RequestUnderWay): Promise<void> {
  await (isAbandoned() ? Promise.race([end, sleep(LONGEST_WAIT_FOR_ABANDONED_MS)]) : end);
}

async function translateGroup(
  units: SourceUnit[],
  service: string,
  options: TranslateOptions,
): Promise<Map<Element, string>> {
  const translations = await findCached(units);
  const missing = units.filter(({ element }) => !translations.has(element));
  if (missing.length === 0) {
    const data = { service, count: units.length, cacheHits: translations.size };
    Logger.info('Translation', '任务完成 (命中缓存)', data, options.reqId ?? 'Unknown');
    return translations;
  }
  const request = noticeStreak(translateMissing(missing, service, translations.size, options));
  const entry: RequestUnderWay = {
    end: request.catch(() => {}),
    isAbandoned: options.isCancelled ?? (() => false),
  };
  for (const { cacheKey } of missing) underWay.set(cacheKey, entry);
  try {
    return new Map([...translations, ...(await request)]);
  } finally {
    for (const { cacheKey } of missing) {
      if (underWay.get(cacheKey) === entry) underWay.delete(cacheKey);
    }
  }
}

async function translateMissing(
  units: SourceUnit[],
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
  checkPlaceholders(texts, copies, placeholders, { service, traceId: reqId });
  return finishAndCache(units, texts, placeholders);
}

/** Gives copies of the units, ready to be sent. */
async function protectTerms(
  units: SourceUnit[],
  placeholders: PlaceholderManager,
  isCancelled: CancellationCheck | undefined,
): Promise<Element[]> {
  const rules = await getPreparedGlossaryRules();
  const copies: Element[] = [];
  TimeSlicer.reset();
  for (const unit of units) {
    throwIfCancelled(isCancelled);
    const copy = _preprocessParagraph(unit.copy, rules, placeholders);
    TextNormalizer.normalizeNode(copy);
    copies.push(copy);
    await TimeSlicer.yieldIfNeeded();
  }
  return copies;
}

/** A cancellation no longer matters here: the reply is paid for, and its next use is free. */
async function finishAndCache(
  units: SourceUnit[],
  texts: string[],
  placeholders: PlaceholderManager,
): Promise<Map<Element, string>> {
  const translations = new Map<Element, string>();
  const records: TranslationCacheRecord[] = [];
  const corrections = readCorrections();
  TimeSlicer.reset();
  for (const [index, unit] of units.entries()) {
    const translatedText = finishTranslation(texts[index] ?? '', unit, placeholders, corrections);
    if (translatedText === '') continue;
    translations.set(unit.element, translatedText);
    const textHash = await sha256(unit.origin.text);
    records.push({ hashKey: unit.cacheKey, textHash, translatedText, timestamp: Date.now() });
    await TimeSlicer.yieldIfNeeded();
  }
  if (await areKeysValid(units)) await TranslationCacheDB.put(records);
  return translations;
}

/**
 * Another model may have answered a retry. All keys hold the same settings, so one of them tells
 * whether any setting has changed.
 */
async function areKeysValid([unit]: SourceUnit[]): Promise<boolean> {
  return !!unit && (await buildCacheKey(unit.origin, readSettings())) === unit.cacheKey;
}

function finishTranslation(
  text: string,
  { copy, origin }: SourceUnit,
  placeholders: PlaceholderManager,
  corrections: Correction[],
): string {
  if (text === '') return '';
  const restored = placeholders.restore(unescapeTags(text, copy)).trim();
  const markup = escapeTextBrackets(restored || origin.text, copy);
  const cleaned = (copy.tagName === 'PRE' ? cleanLines : clean)(markup, copy.textContent);
  const template = sanitizeMarkup(cleaned, copy);
  correctTexts(template.content, corrections);
  return template.innerHTML.trim();
}

/** Cleaning removes a line such as "Note: …", even where the work itself says so. */
function clean(markup: string, original: string): string {
  return AdvancedTranslationCleaner.clean(markup, original) || markup;
}

/** Cleaning joins lines, which would spoil a poem that is written with blanks. */
function cleanLines(markup: string, original: string): string {
  return markup.replace(
    /^(\s*)(.+)$/gm,
    (_line, indent: string, text: string) => indent + clean(text, original),
  );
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

/** Takes the translations of a batch out of a service's reply, or refuses the reply as a whole. */
import { Logger } from '../core/logger.ts';
import { getNestedProperty } from '../core/nested-property.ts';
import { ProfileManager } from './parameter-profiles.ts';
import type { PlaceholderManager } from './placeholders.ts';
import { CONFIG } from './services.ts';
import { TranslationError } from './translation-error.ts';
import type { ServiceReply, ValidationThresholds } from './types.ts';

/** Emoji and Persian words need the other characters without a width. */
const DEBRIS = /[\u200B\uFEFF]/g;
const ANSWER = /\{[\s\u200C\u200D]*"translations"/g;
const TO_END_OF_LIST = /^[^]*\][\s\u200C\u200D]*\}/;
const STRING_OR_JOINER = /("(?:[^"\\]|\\.)*")|[\u200C\u200D]/g;

/** Gives one text for each unit, in order; an empty one was not translated. */
export function readTranslations(
  reply: ServiceReply,
  count: number,
  placeholders: PlaceholderManager,
): string[] {
  if ('contentArray' in reply) return readList(reply.contentArray, count);
  const content = placeholders.normalize(reply.content.replace(DEBRIS, ''));
  return readNumberedList(getNestedProperty(extractJson(content), 'translations'), count);
}

function readList(texts: string[], count: number): string[] {
  if (texts.length === count) return texts.map((text) => text.trim());
  throw refuse(`传统翻译引擎返回的数组长度不匹配 (预期: ${count}, 实际: ${texts.length})`);
}

function readNumberedList(items: unknown, count: number): string[] {
  if (!Array.isArray(items)) throw refuse('AI 未返回有效的 JSON 格式数据');
  const texts = new Map<number, string>();
  for (const item of items) {
    const id = readScalar(item, 'id');
    const translation = readScalar(item, 'trans');
    if (id === null || translation === null) continue;
    texts.set(Number.parseInt(id, 10), translation.trim());
  }
  if (texts.size !== count) {
    throw refuse(`AI 返回的 JSON 数组长度与输入不一致 (预期: ${count}, 实际: ${texts.size})`);
  }
  // A model that counts from 1 would give every unit its neighbour's translation.
  return Array.from({ length: count }, (_, id) => {
    const text = texts.get(id);
    if (text === undefined) throw refuse(`AI 返回的 JSON 编号与输入不一致 (缺少: ${id})`);
    return text;
  });
}

/**
 * Takes the JSON object out of a language model's reply, which may wrap it in a code fence or in
 * words. Gives null when there is none.
 */
export function extractJson(reply: unknown): unknown {
  if (typeof reply !== 'string') return null;
  const start = reply.indexOf('{');
  const end = reply.lastIndexOf('}');
  if (start < 0 || end < start) return null;
  const json = reply.slice(start, end + 1);
  const value = parseJson(json) ?? parseJson(tidyJson(json));
  if (value === null) {
    Logger.warn('Translation', 'JSON 解析失败', { textSnippet: json.slice(0, 100) });
  }
  return value;
}

function parseJson(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return null;
  }
}

/** Leaves out what holds braces of its own around the answer, and joiners between its strings. */
function tidyJson(text: string): string {
  const start = [...text.matchAll(ANSWER)].at(-1)?.index;
  const answer = TO_END_OF_LIST.exec(text.slice(start))?.[0] ?? '';
  return answer.replace(STRING_OR_JOINER, '$1');
}

/** Models write numbers as texts and texts as numbers. */
function readScalar(item: unknown, field: string): string | null {
  const value = getNestedProperty(item, field);
  return typeof value === 'string' || typeof value === 'number' ? String(value) : null;
}

/** Refuses translations that lost too many glossary terms. */
export function checkPlaceholders(
  texts: string[],
  units: Element[],
  placeholders: PlaceholderManager,
  { service, traceId }: { service: string; traceId: string },
): void {
  const sent = units.map((unit) => unit.innerHTML).join(' ');
  const params = ProfileManager.getParamsByEngine(service);
  const thresholds = readThresholds(params.validation_thresholds) ?? getDefaultThresholds(service);
  const { chunk_size, para_limit } = params;
  const outcome = placeholders.validate(sent, texts.join(' '), thresholds, chunk_size, para_limit);
  const { isValid, errorReason, totalLoss } = outcome;
  if (isValid) return;
  Logger.warn('Translation', `占位符校验失败: ${errorReason}`, { totalLoss }, traceId);
  throw refuse(`占位符校验失败 (${errorReason})`);
}

function getDefaultThresholds(service: string): ValidationThresholds {
  return (CONFIG.SERVICE_CONFIG[service] ?? CONFIG.SERVICE_CONFIG.default).VALIDATION;
}

/** Gives null for a text that does not hold four numbers. */
export function readThresholds(text: string): ValidationThresholds | null {
  const numbers = text.split(/[,，]/).map((piece) => Number.parseFloat(piece));
  if (numbers.length < 4 || numbers.some(Number.isNaN)) return null;
  const [absolute_loss = 0, proportional_loss = 0, trigger = 0, catastrophic_loss = 0] = numbers;
  return {
    absolute_loss,
    proportional_loss,
    proportional_trigger_count: trigger,
    catastrophic_loss,
  };
}

function refuse(message: string): TranslationError {
  return new TranslationError(message, { type: 'validation_failed' });
}

import { PlaceholderConfig } from './placeholder-format.ts';
import { escapeText } from '../core/markup.ts';
import { replaceTextInNode } from './text-nodes.ts';
import type { GlossaryRule } from './glossary/glossary-rules.ts';
import type { ValidationThresholds } from './types.ts';
import { WORD_SEPARATORS } from './word-separators.ts';

export interface PlaceholderEntry {
  /** The glossary's translation, or the matched text of a term that stays as it is. */
  value: string;
  rule: GlossaryRule;
  /** What the placeholder took the place of. */
  originalHTML: string;
  /** The markup that takes the placeholder's place in the translation. */
  restored: string;
}

export interface ValidationOutcome {
  isValid: boolean;
  errorReason?: string;
  /** Placeholders that the reply lacks. */
  totalLoss: number;
}

/** The batch limits for which the validation thresholds are stated; larger batches may lose more. */
const BASE_CHUNK = 1600;
const BASE_PARA = 8;

/** The placeholders of one batch: hides glossary terms from the service and puts them back. */
export class PlaceholderManager {
  /** In the order in which they were made. */
  readonly placeholders = new Map<string, PlaceholderEntry>();
  /** Restored markup → placeholder, so that a term has one placeholder wherever it occurs. */
  readonly placeholderCache = new Map<string, string>();

  create(value: string, rule: GlossaryRule, originalHTML: string): string {
    const restored = getRestoredMarkup(value, rule, originalHTML);
    const known = this.placeholderCache.get(restored);
    if (known) return known;
    let placeholder = PlaceholderConfig.generate();
    while (this.placeholders.has(placeholder)) placeholder = PlaceholderConfig.generate();
    this.placeholders.set(placeholder, { value, rule, originalHTML, restored });
    this.placeholderCache.set(restored, placeholder);
    return placeholder;
  }

  /** Repairs the placeholders that a service wrote in its own way. */
  normalize(reply: string): string {
    return this.#replaceKnown(reply, (placeholder) => placeholder);
  }

  /** Puts the terms back. */
  restore(translation: string): string {
    return this.#replaceKnown(translation, (_placeholder, { restored }) => restored);
  }

  #replaceKnown(
    text: string,
    replacement: (placeholder: string, entry: PlaceholderEntry) => string,
  ): string {
    if (this.placeholders.size === 0) return text;
    return text.replace(PlaceholderConfig.fuzzyForm, (found, digits: string) => {
      const placeholder = PlaceholderConfig.fromDigits(digits);
      const entry = this.placeholders.get(placeholder);
      return entry ? replacement(placeholder, entry) : found;
    });
  }

  /** Decides whether a reply kept enough of the placeholders in `source`. */
  validate(
    source: string,
    reply: string,
    baseThresholds: ValidationThresholds,
    chunkSize: number,
    paragraphLimit: number,
  ): ValidationOutcome {
    if (this.placeholders.size === 0) return { isValid: true, totalLoss: 0 };
    const received = countPlaceholders(reply);
    if ([...received.keys()].some((placeholder) => !this.placeholders.has(placeholder))) {
      return { isValid: false, errorReason: '检测到未知占位符', totalLoss: 0 };
    }
    const sent = countPlaceholders(source);
    const thresholds = scaleThresholds(baseThresholds, chunkSize, paragraphLimit);
    let totalLoss = 0;
    for (const placeholder of this.placeholders.keys()) {
      const expected = sent.get(placeholder) ?? 0;
      const actual = received.get(placeholder) ?? 0;
      if (actual >= expected) continue;
      totalLoss += expected - actual;
      if (isTooMuch(expected, actual, thresholds)) {
        const errorReason = `占位符大量缺失 (预期:${expected}, 实际:${actual}, 动态Abs阈值:${thresholds.absolute_loss})`;
        return { isValid: false, errorReason, totalLoss };
      }
    }
    return { isValid: true, totalLoss };
  }
}

function countPlaceholders(text: string): Map<string, number> {
  const counts = new Map<string, number>();
  for (const [, digits = ''] of text.matchAll(PlaceholderConfig.fuzzyForm)) {
    const placeholder = PlaceholderConfig.fromDigits(digits);
    counts.set(placeholder, (counts.get(placeholder) ?? 0) + 1);
  }
  return counts;
}

function scaleThresholds(
  base: ValidationThresholds,
  chunkSize: number,
  paragraphLimit: number,
): ValidationThresholds {
  const scale = Math.max(chunkSize / BASE_CHUNK, paragraphLimit / BASE_PARA);
  const scaled = (threshold: number, least: number) =>
    Math.max(least, Math.round(threshold * scale));
  return {
    absolute_loss: scaled(base.absolute_loss, 3),
    proportional_loss: base.proportional_loss,
    proportional_trigger_count: scaled(base.proportional_trigger_count, 3),
    catastrophic_loss: scaled(base.catastrophic_loss, 2),
  };
}

function isTooMuch(expected: number, actual: number, limits: ValidationThresholds): boolean {
  const loss = expected - actual;
  return (
    (actual === 0 && expected > limits.catastrophic_loss) ||
    loss >= limits.absolute_loss ||
    (expected >= limits.proportional_trigger_count && loss / expected >= limits.proportional_loss)
  );
}

function getRestoredMarkup(value: string, rule: GlossaryRule, originalHTML: string): string {
  if (rule.matchStrategy === 'regex') return escapeText(value);
  if (rule.type === 'forbidden') return originalHTML;
  const hasTags = originalHTML.includes('<');
  return hasTags ? spreadOverTags(value, originalHTML) : escapeText(value);
}

const MIDDLE_DOTS = /[·・]/;

/** Gives each word of a translated name the tags of the word at its place in the original. */
function spreadOverTags(value: string, originalHTML: string): string {
  const { body } = new DOMParser().parseFromString(originalHTML, 'text/html');
  const chunks = Array.from(body.childNodes).filter(
    (node) => node instanceof Element || (node instanceof Text && node.data.trim() !== ''),
  );
  const hasDots = MIDDLE_DOTS.test(value);
  const words =
    chunks.length === 1 ? [value] : value.split(hasDots ? MIDDLE_DOTS : WORD_SEPARATORS);
  if (words.length !== chunks.length) return escapeText(value);
  return chunks
    .map((chunk, index) => {
      const word = words[index] ?? '';
      if (!(chunk instanceof Element)) return escapeText(word);
      replaceTextInNode(chunk, word);
      return chunk.outerHTML;
    })
    .join(hasDots ? '·' : ' ');
}

/** How people write lists of rules: 'Hurt' + 'Comfort', '*fluff*', Angst - 'Happy Ending' */
import { smartUnquote, tokenizeQuoteAware } from '../../core/quote-aware-tokenizer.ts';

export interface BlockerRule {
  base: string;
  conditions: BlockerCondition[];
}

export interface BlockerCondition {
  /** "+": one of the work's tags must match; "-": none may. */
  type: '+' | '-';
  value: string;
}

const asciiForms: [typed: RegExp, ascii: string][] = [
  [/，/g, ','],
  [/＋/g, '+'],
  [/[－—]/g, '-'],
  [/[“”｛｝]/g, '"'],
  [/[‘’]/g, "'"],
];

/** Phones and Chinese keyboards type other marks than those of the grammar. */
export function normalizeBlockerInput(text: string): string {
  return asciiForms.reduce((result, [typed, ascii]) => result.replace(typed, ascii), text);
}

export function parseBlockerRules(text: string): BlockerRule[] {
  const rules: BlockerRule[] = [];
  for (const { op, value } of tokenizeQuoteAware(normalizeBlockerInput(text))) {
    const term = smartUnquote(value);
    const rule = rules.at(-1);
    if (rule && (op === '+' || op === '-')) rule.conditions.push({ type: op, value: term });
    else rules.push({ base: term, conditions: [] });
  }
  // A comma at the end begins a rule that nobody wrote.
  return rules.filter(({ base }) => base !== '');
}

/** Lists without conditions: names, ids, words. */
export function parseBlockerList(text: string): string[] {
  return tokenizeQuoteAware(normalizeBlockerInput(text), [','])
    .map(({ value }) => smartUnquote(value))
    .filter((entry) => entry !== '');
}

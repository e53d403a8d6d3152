/**
 * Compiled rules as one text. Every page of the site reads all stored values when it starts, and
 * one text costs it a fraction of what thousands of records do.
 */
import { createRule } from './create-rule.ts';
import type { GlossaryRule } from './glossary-rules.ts';

interface PackedRules {
  /** The names of the glossaries, by their index. */
  sources: Record<number, string>;
  rules: [kind: number, glossaryIndex: number, text: string, translation: string][];
}

const types = ['term', 'forbidden', 'regex'] as const;
/** The lowest bits of a kind hold the type. */
const TYPE = 3;
const IS_PATTERN = 4;
const IS_SENSITIVE = 8;
const IS_UNORDERED = 16;

export function packRules(rules: GlossaryRule[]): string {
  const packed: PackedRules = {
    sources: Object.fromEntries(rules.map(({ glossaryIndex, source }) => [glossaryIndex, source])),
    rules: rules.map((rule) => [
      getKind(rule),
      rule.glossaryIndex,
      rule.originalTerm.slice(0, rule.sortLength),
      rule.type === 'forbidden' ? '' : rule.replacement,
    ]),
  };
  return JSON.stringify(packed);
}

function getKind(rule: GlossaryRule): number {
  return (
    types.indexOf(rule.type) |
    (rule.matchStrategy === 'regex' ? IS_PATTERN : 0) |
    (rule.isSensitive ? IS_SENSITIVE : 0) |
    (rule.matchStrategy === 'dom' && rule.isUnordered ? IS_UNORDERED : 0)
  );
}

export function unpackRules(packed: string): GlossaryRule[] {
  const { sources, rules }: PackedRules = JSON.parse(packed);
  return rules.flatMap(([kind, glossaryIndex, text, translation]) => {
    try {
      return createRule({
        type: types[kind & TYPE]!,
        matchStrategy: kind & IS_PATTERN ? 'regex' : 'dom',
        text,
        translation,
        isSensitive: (kind & IS_SENSITIVE) !== 0,
        isUnordered: (kind & IS_UNORDERED) !== 0,
        glossaryIndex,
        source: sources[glossaryIndex] ?? '',
      });
    } catch {
      // Another browser's expression syntax may know more; the other rules still hold.
      return [];
    }
  });
}

interface GlossaryRuleBase {
  /** What takes the match's place: plain text, or a replacement template of a "regex" term. */
  replacement: string;
  /** Position of the rule's glossary, 0 being the most important. */
  glossaryIndex: number;
  /** The glossary's name. */
  source: string;
  /** The term, or "pattern:replacement" of a "regex" term. */
  originalTerm: string;
  /** Length of the term or pattern: longer ones come first. */
  sortLength: number;
  isSensitive: boolean;
}

/** Found by an expression, within one text node. */
export interface PatternRule extends GlossaryRuleBase {
  type: 'term' | 'forbidden' | 'regex';
  matchStrategy: 'regex';
  /** Always global. */
  regex: RegExp;
}

/** Found by the written forms of its words, which may be spread over inline tags. */
export interface WordFormRule extends GlossaryRuleBase {
  type: 'term' | 'forbidden';
  matchStrategy: 'dom';
  /** The accepted forms of each word. */
  parts: string[][];
  /** Ignores case. */
  isGeneral: boolean;
  /** The words may come in any order. */
  isUnordered: boolean;
}

export type GlossaryRule = PatternRule | WordFormRule;

/** What a rule is made of. */
export interface GlossaryTerm {
  type: GlossaryRule['type'];
  matchStrategy: GlossaryRule['matchStrategy'];
  /** The term, or the pattern of a "regex" term. */
  text: string;
  translation: string;
  isSensitive: boolean;
  isUnordered: boolean;
  glossaryIndex: number;
  source: string;
}

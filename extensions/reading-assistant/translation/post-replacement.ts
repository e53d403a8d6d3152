/** The reader's own corrections of what translation services write. */
import { escapePattern } from '../core/escape-pattern.ts';
import { POST_REPLACE_RULES_KEY } from './glossary/stores.ts';
import { getTextNodes } from './text-nodes.ts';
import { WORD_SEPARATORS } from './word-separators.ts';

export interface PostReplaceRuleSet {
  id: string;
  name: string;
  /** Rules separated by commas: "source:target", or "source=target" for texts of several words. */
  content: string;
  enabled: boolean;
}

export interface ParsedReplacements {
  singleRules: Record<string, string>;
  multiPartRules: { source: string; target: string; subRules: Record<string, string> }[];
}

/** Further separators belong to the target. */
const SINGLE_RULE = /^([^:：\n]+?)\s*[:：]\s*(.+)$/;
const MULTI_PART_RULE = /^([^=＝\n]+?)\s*[=＝]\s*(.+)$/;

/** Parts the texts of a unit; no text in a page holds it. */
const TEXT_BREAK = '\0';

export type Correction = (text: string) => string;

/** Corrects the texts below `root`, but never its tags. */
export function correctTexts(root: Node, corrections: Correction[]): void {
  const nodes = getTextNodes(root);
  const text = nodes.map(({ data }) => data).join(TEXT_BREAK);
  const corrected = applyPostTranslationReplacements(text, corrections);
  if (corrected === text) return;
  for (const [index, part] of corrected.split(TEXT_BREAK).entries()) nodes[index]!.data = part;
}

/** Applies every rule set in turn. A text is read once for each, the longest match wins. */
export function applyPostTranslationReplacements(
  text: string,
  corrections = readCorrections(),
): string {
  return corrections.reduce((result, correct) => correct(result), text);
}

/** One for each enabled rule set. Many texts can share them: long sets take time to read. */
export function readCorrections(): Correction[] {
  return GM_getValue<PostReplaceRuleSet[]>(POST_REPLACE_RULES_KEY, [])
    .filter(({ enabled }) => enabled === true)
    .map(({ content }) => createCorrection(collectReplacements(content)));
}

function createCorrection(replacements: Map<string, string>): Correction {
  if (replacements.size === 0) return (text) => text;
  const sources = [...replacements.keys()].toSorted((a, b) => b.length - a.length);
  const pattern = new RegExp(sources.map(escapePattern).join('|'), 'g');
  return (text) => text.replace(pattern, (source) => replacements.get(source) ?? source);
}

/** The more exactly a rule names a text, the later it is set. */
function collectReplacements(content: string): Map<string, string> {
  const { singleRules, multiPartRules } = parsePostReplaceString(content);
  return new Map([
    ...multiPartRules.flatMap(({ subRules }) => Object.entries(subRules)),
    ...Object.entries(singleRules),
    ...multiPartRules.map(({ source, target }) => [source, target] as const),
  ]);
}

function parsePostReplaceString(content: string | undefined): ParsedReplacements {
  const singleRules: [string, string][] = [];
  const multiPartRules: ParsedReplacements['multiPartRules'] = [];
  for (const entry of (content ?? '').split(/[,，]/)) {
    const isMultiPart = /[=＝]/.test(entry);
    const [, source, target] =
      (isMultiPart ? MULTI_PART_RULE : SINGLE_RULE).exec(entry.trim()) ?? [];
    if (!source || !target) continue;
    if (isMultiPart) multiPartRules.push(createMultiPartRule(source, target));
    else singleRules.push([source, target]);
  }
  return { singleRules: Object.fromEntries(singleRules), multiPartRules };
}

function createMultiPartRule(source: string, target: string) {
  const sourceWords = source.split(WORD_SEPARATORS);
  const targetWords = target.split(WORD_SEPARATORS);
  const isPaired = sourceWords.length > 1 && sourceWords.length === targetWords.length;
  const pairs = sourceWords.map((word, index) => [word, targetWords[index] ?? ''] as const);
  return {
    source: sourceWords.join(' '),
    target: targetWords.join(' '),
    subRules: Object.fromEntries(isPaired ? pairs.filter(([word]) => word !== '') : []),
  };
}

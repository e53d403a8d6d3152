/**
 * Hides glossary terms behind placeholders before a text goes to a translation service. Expressions
 * look at one text node at a time. Word forms look at the text of the whole unit, so they also find
 * a name whose words stand in different tags.
 */
import type { PlaceholderManager } from '../placeholders.ts';
import { getTextNodes } from '../text-nodes.ts';
import type { PlannedRule, PreparedGlossaryRules } from './execution-plan.ts';
import { findNonEmpty, runExpression } from './expression-runs.ts';
import type { PatternRule } from './glossary-rules.ts';
import { getNamedTagRules } from './named-tags.ts';
import { getRange, readUnitText, type UnitText } from './unit-text.ts';
import { findWordForms } from './word-form-search.ts';

/** Gives a copy of the unit in which every match is a placeholder. */
export function _preprocessParagraph(
  unit: Element,
  { findPatternRules, findWordFormRules }: PreparedGlossaryRules,
  placeholders: PlaceholderManager,
): Element {
  const copy = unit.cloneNode(true) as Element;
  const namedTags = getNamedTagRules(copy);
  const findRules = (text: string) => [...namedTags, ...findPatternRules(text)];
  hidePatternMatches(copy, findRules, placeholders);
  hideWordForms(copy, findWordFormRules, placeholders);
  copy.normalize();
  return copy;
}

function hidePatternMatches(
  copy: Element,
  findRules: PreparedGlossaryRules['findPatternRules'],
  placeholders: PlaceholderManager,
): void {
  const waiting = getTextNodes(copy).toReversed();
  for (let node = waiting.pop(); node; node = waiting.pop()) {
    const found = findFirstMatch(node.data, findRules(node.data));
    if (!found) continue;
    const { match, rule } = found;
    const matched = node.splitText(match.index);
    const after = matched.splitText(match[0].length);
    matched.data = placeholders.create(getValue(rule, match), rule, match[0]);
    // Less important rules may still match around it, but never inside the placeholder.
    waiting.push(after, node);
  }
}

interface PatternMatch extends PlannedRule {
  match: RegExpExecArray;
}

/** The first step of the plan that matches anywhere wins, and there the first match in the text. */
function findFirstMatch(text: string, rules: PlannedRule[]): PatternMatch | null {
  let first: PatternMatch | null = null;
  for (const { rule, step } of rules) {
    if (first && step !== first.step) break;
    const match =
      rule.type === 'regex' ? runExpression(rule, text) : findNonEmpty(text, rule.regex);
    if (match && (!first || match.index < first.match.index)) first = { match, rule, step };
  }
  return first;
}

function getValue(rule: PatternRule, match: RegExpExecArray): string {
  if (rule.type === 'forbidden') return match[0];
  return rule.type === 'regex' ? fillTemplate(rule, match) : rule.replacement;
}

/** Expands "$1" and the like where the match stands: the expression may look at what is around it. */
function fillTemplate(
  { regex, replacement }: PatternRule,
  { 0: matched, index, input }: RegExpExecArray,
) {
  const atMatch = new RegExp(regex.source, regex.flags.replace('g', 'y'));
  atMatch.lastIndex = index;
  const replaced = input.replace(atMatch, replacement);
  const lengthAfter = input.length - index - matched.length;
  return replaced.slice(index, replaced.length - lengthAfter);
}

function hideWordForms(
  copy: Element,
  findRules: PreparedGlossaryRules['findWordFormRules'],
  placeholders: PlaceholderManager,
): void {
  const unitText = readUnitText(copy);
  const rules = findRules(unitText.text);
  if (rules.length === 0) return;
  const terms = findWordForms(unitText.text, rules, markPlaceholders(unitText, placeholders));
  // From the end to the start, so that the places of the others stay right.
  for (const { rule, start, end } of terms.toSorted((a, b) => b.start - a.start)) {
    const range = getRange(unitText, start, end);
    const html = takeOut(range);
    const value = rule.type === 'forbidden' ? html : rule.replacement;
    range.insertNode(document.createTextNode(placeholders.create(value, rule, html)));
  }
}

/** A number may be a term, so the digits of a placeholder must be out of reach. */
function markPlaceholders({ text, pieces }: UnitText, { placeholders }: PlaceholderManager) {
  const isTaken = new Uint8Array(text.length);
  for (const { node, start } of pieces) {
    if (placeholders.has(node.data)) isTaken.fill(1, start, start + node.length);
  }
  return isTaken;
}

/** Removes what the range holds and gives it as markup, with the tags that the range cuts in two. */
function takeOut(range: Range): string {
  const { startContainer, endContainer } = range;
  const holder = document.createElement('div');
  holder.append(range.extractContents());
  if (startContainer !== endContainer) {
    removeEmptyTags(startContainer, range.startContainer);
    removeEmptyTags(endContainer, range.startContainer);
  }
  return holder.innerHTML;
}

/** A tag that lost its whole text stays behind empty, while a copy of it went with the text. */
function removeEmptyTags(end: Node, root: Node): void {
  let tag: Element | null = end.parentElement;
  while (tag && tag !== root && tag.textContent === '' && tag.childElementCount === 0) {
    const parent: Element | null = tag.parentElement;
    tag.remove();
    tag = parent;
  }
}

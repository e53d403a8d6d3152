// Tells what has changed in a source sheet. Rules are known again by themselves and, since many pages
// write a style element anew for one more rule, by their text.
import {
  isContainerRule,
  isImportRule,
  isLayerRule,
  isMediaRule,
  isScopeRule,
  isStyleRule,
  type StyleRule,
} from '../dom/css-rules.ts';
import { readRule, rereadRule, type RuleReading } from './rule-declarations.ts';
import type { DeclarationSource } from './types.ts';

/**
 * The same object stands for the same rule from one pass to the next. It answers like the rule, but
 * asks the browser once.
 */
export class SourceRule implements DeclarationSource {
  readonly reading: RuleReading;
  /** What stands before the braces of each block around the rule, the outermost first. */
  readonly groups: readonly string[];
  readonly #rule: StyleRule;
  #style: CSSStyleDeclaration | null = null;

  constructor(rule: StyleRule, reading: RuleReading, groups: readonly string[]) {
    this.#rule = rule;
    this.reading = reading;
    this.groups = groups;
  }

  get style(): CSSStyleDeclaration {
    return (this.#style ??= this.#rule.style);
  }

  get selectorText(): string {
    return this.reading.selector;
  }

  get parentRule(): CSSRule | null {
    return this.#rule.parentRule;
  }

  get parentStyleSheet(): CSSStyleSheet | null {
    return this.#rule.parentStyleSheet;
  }
}

/** With fewer new rules than this, looking for known texts costs more than it saves. */
const MIN_NEW_RULES_TO_COMPARE = 20;

export class SourceRules {
  #known = new WeakMap<StyleRule, SourceRule>();
  #lastList: readonly StyleRule[] = [];
  #lastRules: readonly SourceRule[] = [];

  /**
   * Gives the rules that can matter to the theme, in their order. With `isThorough` it also looks for
   * changes within the rules that it knows.
   */
  read(list: readonly StyleRule[], isThorough: boolean): readonly SourceRule[] {
    const last = this.#lastList;
    const isSameList = list.length === last.length && list.every((rule, i) => rule === last[i]);
    // When somebody saw a change, but all rules are the same, it must be within one of them.
    this.#lastRules = this.#readAll(list, isThorough || isSameList);
    this.#lastList = list;
    return this.#lastRules;
  }

  #readAll(list: readonly StyleRule[], isThorough: boolean): SourceRule[] {
    const getGroups = createGroupReader();
    const rules: SourceRule[] = [];
    let newCount = 0;
    let rulesByText: ReadonlyMap<string, SourceRule> | null = null;
    for (const rule of list) {
      let known = this.#known.get(rule);
      if (!known || isThorough) {
        const current = readSourceRule(rule, isThorough, getGroups);
        if (!known || !isSame(known, current)) {
          if (++newCount === MIN_NEW_RULES_TO_COMPARE) rulesByText = indexByText(this.#lastRules);
          known = rulesByText?.get(getText(current)) ?? current;
          this.#known.set(rule, known);
        }
      }
      if (known.reading.declarations.length > 0) rules.push(known);
    }
    return rules;
  }
}

function readSourceRule(rule: StyleRule, isThorough: boolean, getGroups: GroupReader): SourceRule {
  const reading = isThorough ? rereadRule(rule) : readRule(rule);
  return new SourceRule(
    rule,
    reading,
    reading.declarations.length > 0 ? getGroups(rule) : noGroups,
  );
}

function isSame(a: SourceRule, b: SourceRule): boolean {
  return (
    a.reading.text === b.reading.text &&
    a.groups.length === b.groups.length &&
    a.groups.every((group, i) => group === b.groups[i])
  );
}

function indexByText(rules: readonly SourceRule[]): Map<string, SourceRule> | null {
  // The address of an image depends on the sheet that it is in.
  const comparable = rules.filter(({ reading }) => !reading.text.includes('url('));
  return comparable.length > 0 ? new Map(comparable.map((rule) => [getText(rule), rule])) : null;
}

function getText({ groups, reading }: SourceRule): string {
  return [...groups, reading.text].join('{');
}

type GroupReader = (rule: Pick<StyleRule, 'parentRule' | 'parentStyleSheet'>) => readonly string[];

const noGroups: readonly string[] = [];

/** Neighbours mostly stand in the same block, so its groups are worked out once. */
function createGroupReader(): GroupReader {
  const groupsByParent = new Map<CSSRule, readonly string[]>();

  function getGroupsWithin(parent: CSSRule | null | undefined): readonly string[] {
    if (!parent) return noGroups;
    let groups = groupsByParent.get(parent);
    if (!groups) {
      groups = [...getGroupsOf(parent), ...getPreludes(parent)];
      groupsByParent.set(parent, groups);
    }
    return groups;
  }

  const getGroupsOf: GroupReader = ({ parentRule, parentStyleSheet }) =>
    getGroupsWithin(parentRule ?? parentStyleSheet?.ownerRule);

  return getGroupsOf;
}

/** A `@supports` rule is read only where its condition holds, so it needs no copy. */
function getPreludes(rule: CSSRule): string[] {
  if (isStyleRule(rule)) return [rule.selectorText];
  if (isMediaRule(rule)) return [`@media ${rule.media.mediaText}`];
  if (isLayerRule(rule)) return [`@layer ${rule.name}`];
  if (isContainerRule(rule)) return [`@container ${rule.conditionText}`];
  if (isScopeRule(rule)) return [getScopePrelude(rule)];
  if (!isImportRule(rule)) return [];
  const preludes: string[] = [];
  if (rule.layerName !== null) preludes.push(`@layer ${rule.layerName}`);
  if (rule.media.mediaText) preludes.push(`@media ${rule.media.mediaText}`);
  return preludes;
}

function getScopePrelude({ start, end }: CSSScopeRule): string {
  return `@scope${start ? ` (${start})` : ''}${end ? ` to (${end})` : ''}`;
}

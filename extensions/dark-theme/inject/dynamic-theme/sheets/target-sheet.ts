// Writes themed rules into a sheet of ours, in blocks: a rule that stands free is one, and so is a run
// of rules within the same outermost group. A block without any themed value is not written: frameworks
// have thousands of rules that only define custom properties which nobody uses for a colour.
import type { ThemeRecord } from '../../../shared/settings.ts';
import { getLatestColors } from '../values/color-palette.ts';
import { variablesStore } from '../variables/custom-properties.ts';
import { unwatchFirstGradientText, watchFirstGradientText } from '../source/gradient-text.ts';
import { type Difference, findDifference, replaceRange } from '../source/list-difference.ts';
import { isSameRule, type SourceRule } from '../source/source-rules.ts';
import type { ModifySheetOptions, RenderContext } from '../types.ts';
import { type Rendering, WrittenRule } from './written-rule.ts';

interface Block {
  readonly sources: readonly SourceRule[];
  readonly rules: WrittenRule[];
  isWritten: boolean;
}

/** No element carries it: it holds the place of a selector that can't be written. */
const UNSUPPORTED_SELECTOR = '.noctilumen-unsupported-selector';

export class TargetSheet {
  #sheet: CSSStyleSheet | null = null;
  #hadOwner = false;
  /** The rules that the sheet came with. */
  #fixedCount = 0;
  #rules: readonly SourceRule[] = [];
  #blocks: readonly Block[] = [];
  #rendering: Rendering | null = null;
  readonly #changedProperties = new Set<string>();
  readonly #lateVariables = new Set<string>();
  #hasChangedRules = false;

  /** An element that is moved gets a new sheet. */
  get isInPlace(): boolean {
    return this.#sheet !== null && (this.#sheet.ownerNode !== null) === this.#hadOwner;
  }

  rebuild(
    prepareSheet: ModifySheetOptions['prepareSheet'],
    rules: readonly SourceRule[],
    theme: ThemeRecord,
    context: RenderContext,
  ): void {
    this.release();
    const rendering: Rendering = {
      theme,
      context,
      // What comes for an earlier rendering is of no use any more.
      onLateValue: () => {
        if (this.#rendering === rendering) this.#writeSoon();
      },
    };
    this.#blocks = createBlocks(splitIntoBlocks(rules, 0), rendering);
    if (!this.#fill(prepareSheet)) return;
    this.#rules = rules;
    this.#rendering = rendering;
    variablesStore.watchTypeChanges(this.#rewriteRules);
    watchFirstGradientText(this.#rewriteRules);
  }

  /** Goes on in another sheet, with all that it holds by now. */
  moveTo(prepareSheet: ModifySheetOptions['prepareSheet']): void {
    if (this.#sheet) this.#fill(prepareSheet);
  }

  /** All rules as one text; null while there is no sheet. */
  get text(): string | null {
    return this.#sheet && formatBlocks(this.#blocks.filter(({ isWritten }) => isWritten));
  }

  /**
   * Fills a new sheet with one text. On the site's next page the browser knows the text already, which
   * takes it a tenth of the time that single rules do.
   */
  #fill(prepareSheet: ModifySheetOptions['prepareSheet']): boolean {
    const writtenBlocks = this.#blocks.filter((block) => (block.isWritten = hasText(block)));
    const css = formatBlocks(writtenBlocks);
    let sheet = prepareSheet(css);
    if (!sheet) return false;
    // An adopted sheet begins with the rule that marks it as ours.
    const fixedCount = sheet.ownerNode ? 0 : 1;
    const isComplete = sheet.cssRules.length === fixedCount + writtenBlocks.length;
    if (!isComplete || nameSpaceSign.test(css)) {
      sheet = prepareSheet('')!;
      for (const [i, { rules: written }] of writtenBlocks.entries()) {
        writeRules(sheet, fixedCount + i, written, 0);
      }
    }
    this.#sheet = sheet;
    this.#hadOwner = sheet.ownerNode !== null;
    this.#fixedCount = fixedCount;
    return true;
  }

  /** Writes what differs from the last time, and leaves the rest alone. */
  update(rules: readonly SourceRule[]): void {
    const difference = findDifference(this.#rules, rules, isSameRule);
    const { start, oldEnd, newEnd } = difference;
    if (start < oldEnd || start < newEnd) this.#replaceRules(difference, rules);
    this.#rules = rules;
    this.#writeChangedRules();
  }

  #replaceRules({ start, oldEnd, newEnd }: Difference, rules: readonly SourceRule[]): void {
    const sheet = this.#sheet;
    const rendering = this.#rendering;
    if (!sheet || !rendering) return;
    const blocks = this.#blocks;
    // The neighbours belong to it, since rules can join their blocks.
    let from = 0;
    let firstRule = 0;
    while (from < blocks.length && firstRule + blocks[from]!.sources.length < start) {
      firstRule += blocks[from++]!.sources.length;
    }
    let to = from;
    let endRule = firstRule;
    while (to < blocks.length && endRule <= oldEnd) endRule += blocks[to++]!.sources.length;

    const oldBlocks = blocks.slice(from, to).map(({ sources }) => sources);
    const newBlocks = splitIntoBlocks(rules.slice(firstRule, endRule + newEnd - oldEnd), 0);
    const changed = findDifference(oldBlocks, newBlocks, isSameBlock);
    const added = createBlocks(newBlocks.slice(changed.start, changed.newEnd), rendering);
    const firstBlock = from + changed.start;
    const endBlock = from + changed.oldEnd;
    let index = this.#fixedCount + countWritten(blocks, 0, firstBlock);
    const writtenCount = countWritten(blocks, firstBlock, endBlock);
    for (let i = writtenCount; i > 0; i--) sheet.deleteRule(index + i - 1);
    for (const block of added) if (writeBlock(sheet, index, block)) index++;
    this.#blocks = replaceRange(blocks, firstBlock, endBlock, added);
  }

  /** Leaves the sheet as it is. */
  release(): void {
    variablesStore.unwatchTypeChanges(this.#rewriteRules);
    unwatchFirstGradientText(this.#rewriteRules);
    this.#sheet = null;
    this.#rendering = null;
    this.#rules = [];
    this.#blocks = [];
    this.#changedProperties.clear();
    this.#lateVariables.clear();
    this.#hasChangedRules = false;
  }

  /** Writes all rules again that set one of these, or refer to one of the variables. */
  readonly #rewriteRules = (
    properties: readonly string[],
    lateVariables: readonly string[] = [],
  ): void => {
    for (const property of properties) this.#changedProperties.add(property);
    for (const name of lateVariables) this.#lateVariables.add(name);
    this.#writeLater();
  };

  /** Images become known in an animation frame, many at once, and should show in that same frame. */
  #writeSoon(): void {
    if (this.#hasChangedRules) return;
    this.#hasChangedRules = true;
    queueMicrotask(() => this.#writeChangedRules());
  }

  #writeLater(): void {
    if (this.#hasChangedRules) return;
    this.#hasChangedRules = true;
    requestAnimationFrame(() => this.#writeChangedRules());
  }

  /** What changes while the theme is paused is written by the next pass. */
  #writeChangedRules(): void {
    const sheet = this.#sheet;
    if (!this.#hasChangedRules || !sheet || !this.#rendering) return;
    if (this.#rendering.context.isCancelled()) return;
    this.#hasChangedRules = false;
    const rendering = { ...this.#rendering, theme: getLatestColors(this.#rendering.theme) };
    let index = this.#fixedCount;
    for (const block of this.#blocks) {
      const changedRules = this.#renderChangedRules(block, rendering);
      if (block.isWritten) {
        const places = changedRules.length > 0 ? getPlaces(sheet, index, block.rules, 0) : [];
        for (const i of changedRules) places[i]!.style.cssText = block.rules[i]!.text;
        index++;
      } else if (changedRules.length > 0 && writeBlock(sheet, index, block)) {
        index++;
      }
    }
    this.#changedProperties.clear();
    this.#lateVariables.clear();
  }

  /** Gives their places in the block. */
  #renderChangedRules({ rules }: Block, rendering: Rendering): number[] {
    const changedRules: number[] = [];
    rules.forEach((rule, i) => {
      let current = rule;
      if (rule.setsAny(this.#changedProperties) || rule.refersToAny(this.#lateVariables)) {
        current = new WrittenRule(rule.source, rendering);
        rules[i] = current;
      } else if (!rule.hasLateValues) {
        return;
      }
      current.hasLateValues = false;
      changedRules.push(i);
    });
    return changedRules;
  }
}

function createBlocks(lists: readonly (readonly SourceRule[])[], rendering: Rendering): Block[] {
  return lists.map((sources) => ({
    sources,
    rules: sources.map((rule) => new WrittenRule(rule, rendering)),
    isWritten: false,
  }));
}

function countWritten(blocks: readonly Block[], start: number, end: number): number {
  let count = 0;
  for (let i = start; i < end; i++) if (blocks[i]!.isWritten) count++;
  return count;
}

/** Rules in a row that share the group at this depth make one block. */
function splitIntoBlocks<Rule extends Pick<SourceRule, 'groups'>>(
  rules: readonly Rule[],
  depth: number,
): Rule[][] {
  const blocks: Rule[][] = [];
  let lastGroup: string | undefined;
  for (const rule of rules) {
    const group = rule.groups[depth];
    if (group !== undefined && group === lastGroup) blocks.at(-1)?.push(rule);
    else blocks.push([rule]);
    lastGroup = group;
  }
  return blocks;
}

function isSameBlock(a: readonly SourceRule[] = [], b: readonly SourceRule[] = []): boolean {
  return a.length === b.length && a.every((rule, i) => isSameRule(rule, b[i]));
}

function hasText({ rules }: Block): boolean {
  return rules.some(({ isEmpty }) => !isEmpty);
}

type RuleParent = Pick<CSSGroupingRule, 'cssRules' | 'insertRule'>;

/** Says whether there was anything to write. */
function writeBlock(sheet: CSSStyleSheet, index: number, block: Block): boolean {
  block.isWritten = hasText(block);
  if (block.isWritten) writeRules(sheet, index, block.rules, 0);
  return block.isWritten;
}

function writeRules(
  parent: RuleParent,
  index: number,
  rules: readonly WrittenRule[],
  depth: number,
): void {
  const [first] = rules;
  if (!first) return;
  const group = first.groups[depth];
  if (group === undefined) {
    insertRule(parent, index, first.source.selectorText, first.text);
    return;
  }
  insertRule(parent, index, group, '');
  const groupRule = parent.cssRules[index] as CSSGroupingRule;
  splitIntoBlocks(rules, depth + 1).forEach((inner, i) => {
    writeRules(groupRule, i, inner, depth + 1);
  });
}

function insertRule(parent: RuleParent, index: number, prelude: string, body: string): void {
  try {
    parent.insertRule(formatRule(prelude, body), index);
  } catch {
    // A name space of the source, for one, is unknown here. The rules behind count on the place.
    parent.insertRule(formatRule(UNSUPPORTED_SELECTOR, ''), index);
  }
}

/** Rules that name one are written one by one. Where the sign means something else, that only takes time. */
const nameSpaceSign = /\|(?!=)/;

function formatBlocks(blocks: readonly Block[]): string {
  // Quicker than `join`, for which the browser would first write out each rule by itself.
  let text = '';
  for (const { rules } of blocks) text += `${formatRules(rules, 0)}\n`;
  return text;
}

/** The same rules as a text. */
function formatRules(rules: readonly WrittenRule[], depth: number): string {
  const first = rules[0]!;
  const group = first.groups[depth];
  if (group === undefined) return formatRule(first.source.selectorText, first.text);
  const inner = splitIntoBlocks(rules, depth + 1).map((block) => formatRules(block, depth + 1));
  return formatRule(group, inner.join(' '));
}

function formatRule(prelude: string, body: string): string {
  const isSupported = !prelude.includes('::view-transition-');
  return `${isSupported ? prelude : UNSUPPORTED_SELECTOR} { ${body} }`;
}

/** Finds the same rules in the sheet. */
function getPlaces(
  parent: RuleParent,
  index: number,
  rules: readonly WrittenRule[],
  depth: number,
): CSSStyleRule[] {
  const rule = parent.cssRules[index];
  if (rules[0]!.groups[depth] === undefined) return [rule as CSSStyleRule];
  return splitIntoBlocks(rules, depth + 1).flatMap((inner, i) =>
    getPlaces(rule as CSSGroupingRule, i, inner, depth + 1),
  );
}

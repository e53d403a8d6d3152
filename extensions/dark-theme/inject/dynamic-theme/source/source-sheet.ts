// Lists the rules of a source sheet for all parts of the theme that look for colours in it. A sheet can
// have tens of thousands of rules, and pages insert them one after another, so only what has changed is
// read again.
import { type CSSRuleVisitor, visitCSSRule } from '../../dom/css-rules.ts';
import { addLines, findThinBoxes } from './drawn-lines.ts';
import {
  type Difference,
  findDifference,
  guessDifference,
  replaceRange,
} from './list-difference.ts';
import { createSourceRuleReader, type SourceRule } from './source-rules.ts';

/** How many rules are read between two looks at the clock. */
const RULES_PER_STEP = 100;

export class SourceSheet {
  readonly #list: CSSRuleList;
  /** Style rules and groups as they stand in the sheet. */
  #outerRules: readonly CSSRule[] = [];
  /** How many of `rules` each of them holds. */
  #counts: readonly number[] = [];
  #rules: readonly SourceRule[] = [];
  #thinBoxes: ReadonlySet<string> = new Set();
  #rulesWithLines: readonly SourceRule[] | undefined;
  readonly #propertyRules = new Map<string, CSSPropertyRule>();
  #hasUnreadableImport = false;
  #isUpToDate = false;
  #canHideChanges = false;
  #hasGuesses = false;

  constructor(list: CSSRuleList) {
    this.#list = list;
  }

  /** The style rules that can matter to the theme on this screen, in order, nested ones too. */
  get rules(): readonly SourceRule[] {
    if (!this.#rulesWithLines) {
      this.#thinBoxes = findThinBoxes(this.#rules);
      this.#rulesWithLines = addLines(this.#rules, this.#thinBoxes);
    }
    return this.#rulesWithLines;
  }

  /** The custom properties that the sheet registers. */
  get propertyRules(): Iterable<CSSPropertyRule> {
    return this.#propertyRules.values();
  }

  /** An imported sheet has not loaded, or belongs to another site. */
  get hasUnreadableImport(): boolean {
    return this.#hasUnreadableImport;
  }

  /** Whether the last update, which saw rules come or go, can have missed a change of another kind. */
  get canHideChanges(): boolean {
    return this.#canHideChanges;
  }

  /** Whether the sheet's text can tell more of some rules. */
  get hasGuesses(): boolean {
    return this.#hasGuesses;
  }

  /** Takes in what the page has changed. */
  update(): void {
    if (this.#isUpToDate) return;
    this.#markUpToDate();
    const hasNewLength = this.#list.length !== this.#outerRules.length;
    const find = hasNewLength ? guessDifference : findDifference;
    const difference = find(this.#outerRules, this.#list);
    const { start, oldEnd, newEnd } = difference;
    // When somebody saw a change, but all rules are the same, it must be within one of them.
    const isHidden = start === oldEnd && start === newEnd;
    this.#canHideChanges = !isHidden && !this.#hasUnreadableImport && this.#outerRules.length > 0;
    if (this.#canHideChanges) this.#read(difference);
    else this.#readAll();
  }

  /** Finds the changes that updates have missed, while the browser has nothing else to do. */
  findHiddenChanges(isCancelled: () => boolean, onEnd: () => void): void {
    let position = 0;
    const readOn = (deadline: IdleDeadline): void => {
      const { length } = this.#outerRules;
      // With another length there is an update to come, after which all begins anew.
      if (isCancelled() || this.#list.length !== length) return;
      while (position < length && deadline.timeRemaining() > 0) {
        const end = Math.min(position + RULES_PER_STEP, length);
        this.#read({ start: position, oldEnd: end, newEnd: end });
        position = end;
      }
      if (position < length) {
        requestIdleCallback(readOn);
        return;
      }
      this.#canHideChanges = false;
      this.#markUpToDate();
      onEnd();
    };
    requestIdleCallback(readOn);
  }

  /** Reads those rules again, now that the text has come. */
  readGuesses(): void {
    const { length } = this.#outerRules;
    // With another length there is an update to come.
    if (this.#list.length !== length) return;
    this.#hasGuesses = false;
    let firstRule = 0;
    for (let i = 0; i < length; i++) {
      const endRule = firstRule + this.#counts[i]!;
      const hasGuess = this.#rules.slice(firstRule, endRule).some(({ reading }) => reading.isGuess);
      if (hasGuess) this.#read({ start: i, oldEnd: i + 1, newEnd: i + 1 });
      firstRule += this.#counts[i]!;
    }
    this.#markUpToDate();
  }

  /** A sheet is looked at once in a task, however many ask for it. */
  #markUpToDate(): void {
    this.#isUpToDate = true;
    queueMicrotask(() => (this.#isUpToDate = false));
  }

  #readAll(): void {
    this.#hasUnreadableImport = false;
    this.#read({ start: 0, oldEnd: this.#outerRules.length, newEnd: this.#list.length });
  }

  #read({ start, oldEnd, newEnd }: Difference): void {
    const readRule = createSourceRuleReader();
    const outerRules: CSSRule[] = [];
    const counts: number[] = [];
    const rules: SourceRule[] = [];
    const visitor: CSSRuleVisitor = {
      onStyleRule(rule) {
        const sourceRule = readRule(rule);
        if (!sourceRule) return false;
        if (sourceRule.reading.declarations.length > 0 || sourceRule.isThin) rules.push(sourceRule);
        return sourceRule.reading.hasNestedRules;
      },
      onPropertyRule: (rule) => this.#propertyRules.set(rule.name, rule),
      onImportError: () => (this.#hasUnreadableImport = true),
    };
    for (let i = start; i < newEnd; i++) {
      const outerRule = this.#list[i]!;
      const count = rules.length;
      visitCSSRule(outerRule, visitor);
      outerRules.push(outerRule);
      counts.push(rules.length - count);
    }
    this.#hasGuesses ||= rules.some(({ reading }) => reading.isGuess);
    const endRule = this.#rules.length - addUp(this.#counts, oldEnd, this.#counts.length);
    const firstRule = endRule - addUp(this.#counts, start, oldEnd);
    // Pages add thousands of rules at the end. Only thin ones make lines of earlier grounds.
    const isAddition = firstRule === this.#rules.length && !rules.some(({ isThin }) => isThin);
    this.#rulesWithLines = isAddition
      ? this.#rulesWithLines?.concat(addLines(rules, this.#thinBoxes))
      : undefined;
    this.#rules = replaceRange(this.#rules, firstRule, endRule, rules);
    this.#counts = replaceRange(this.#counts, start, oldEnd, counts);
    this.#outerRules = replaceRange(this.#outerRules, start, oldEnd, outerRules);
  }
}

function addUp(numbers: readonly number[], start: number, end: number): number {
  let sum = 0;
  for (let i = start; i < end; i++) sum += numbers[i]!;
  return sum;
}

const sheets = new WeakMap<CSSRuleList, SourceSheet>();

/** Gives an up-to-date reading of a sheet, the same object every time. */
export function readSourceSheet(list: CSSRuleList): SourceSheet {
  let sheet = sheets.get(list);
  if (!sheet) {
    sheet = new SourceSheet(list);
    sheets.set(list, sheet);
  }
  sheet.update();
  return sheet;
}

/** Gives what was last read of a sheet, if that was all of it. */
export function getKnownRules(list: CSSRuleList): readonly SourceRule[] | null {
  const sheet = sheets.get(list);
  return sheet && !sheet.hasUnreadableImport ? sheet.rules : null;
}

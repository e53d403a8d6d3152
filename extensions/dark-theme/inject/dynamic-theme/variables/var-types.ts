// Infers what the custom properties of a page are used for: backgrounds, texts, borders or images.
import type { VariableUse } from '../../../shared/messages.ts';
import { isPaint } from '../drawings/paints.ts';
import { invertsIcons } from '../source/icon-filters.ts';
import type { DeclarationSource } from '../types.ts';
import { type ValuePart, getValueParts } from '../values/property-roles.ts';
import { holdsColor, iterateColorVariables } from './var-dependent-values.ts';
import { getInitialColor } from './initial-colors.ts';
import { isVarDependant, isVariable } from './var-references.ts';
import { ANY_COLOR_TYPE, VAR_TYPE_BG_COLOR, VAR_TYPE_BG_IMG, colorRoles } from './var-roles.ts';

interface ColorReference {
  name: string;
  channelFunction: string | null;
}

interface ValueContent {
  hasImage: boolean;
  hasColor: boolean;
  references: readonly ColorReference[];
}

const imageValue = /url\(|(?:linear|radial|conic)-gradient\(/i;

export class VariableTypes {
  /** The roles of a variable as a set of VAR_TYPE flags. They only grow. */
  #types = new Map<string, number>();
  /** All to which the page gives a value, be it "inherit". */
  #declaredVars = new Set<string>();
  /** Hold a filter that inverts. */
  #inversions = new Set<string>();
  /** Those that somebody has taken for undeclared. */
  readonly #missedVars = new Set<string>();
  /** Of these, those that the page has declared after all. */
  #lateVars: string[] = [];
  /** Variables whose first colour or image decided what they hold. */
  #definedVars = new Set<string>();
  /** From a variable to those that its value refers to. */
  #references = new Map<string, Set<string>>();
  /** The same edges backwards. */
  #users = new Map<string, Set<string>>();
  /** Hold a colour whose role is not known yet. */
  #unknownColorVars = new Set<string>();
  /** Used among background layers, as a colour or an image. */
  #unknownBgVars = new Set<string>();
  /** The colour function that takes the variable's value for its channels. */
  #channelFunctions = new Map<string, string>();
  /** Gathered on earlier pages of the site. No conclusions follow from it. */
  #keptUses: ReadonlyMap<string, VariableUse> = new Map();
  #changedVars = new Set<string>();
  /** Those whose values lead to an image. */
  #imageHolders: ReadonlySet<string> = new Set();
  /** What the values hold that were taken in since the last conclusions; most of them come again. */
  readonly #contents = new Map<string, ValueContent>();
  /** Whether there is anything from which new conclusions can follow. */
  #hasNews = false;

  has(name: string, types: number): boolean {
    return (this.#get(name) & types) !== 0;
  }

  #get(name: string): number {
    return this.#types.get(name) ?? 0;
  }

  /** Whether a themed form for one of these roles is called for, be it only by kept rules. */
  needs(name: string, types: number): boolean {
    return this.has(name, types) || ((this.#keptUses.get(name)?.types ?? 0) & types) !== 0;
  }

  /** Whether the page gives it a value somewhere, and uses it so: then it has companions there. */
  isDeclared(name: string, type: number): boolean {
    if (this.#declaredVars.has(name)) return this.has(name, type);
    this.#missedVars.add(name);
    return false;
  }

  /** Whether `takeLateVars` will tell if the page declares it after all. */
  isMissed(name: string): boolean {
    return this.#missedVars.has(name);
  }

  /** Gives the variables for which `isDeclared` would say something else by now. */
  takeLateVars(): string[] {
    const names = this.#lateVars;
    this.#lateVars = [];
    return names;
  }

  declare(name: string): void {
    this.#declaredVars.add(name);
    if (this.#missedVars.delete(name)) this.#lateVars.push(name);
  }

  getChannelFunction(name: string): string | undefined {
    return this.#channelFunctions.get(name) ?? this.#keptUses.get(name)?.channelFunction;
  }

  /** Gives what this page tells of all variables that have a role. */
  getUses(): Map<string, VariableUse> {
    return new Map(Array.from(this.#types.keys(), (name) => [name, this.#getUse(name)]));
  }

  #getUse(name: string): VariableUse {
    return { types: this.#get(name), channelFunction: this.#channelFunctions.get(name) };
  }

  /** Gives the variables of which less is known without those uses that were kept before. */
  setKeptUses(uses: ReadonlyMap<string, VariableUse>): string[] {
    const previous = [...this.#keptUses];
    this.#keptUses = uses;
    return previous
      .filter(([name, use]) => tellsMore(use, this.#getUse(name)))
      .map(([name]) => name);
  }

  holdsInversion(name: string): boolean {
    return (
      this.#inversions.size > 0 && this.getReferences(name).some((n) => this.#inversions.has(n))
    );
  }

  holdsImage(name: string): boolean {
    return this.#imageHolders.has(name);
  }

  /** Lists a variable with all to which its value leads. */
  getReferences(name: string): string[] {
    return [...walk(this.#references, [name])];
  }

  /** Lists a variable with all whose values lead to it. */
  getUsers(name: string): string[] {
    return [...walk(this.#users, [name])];
  }

  /** Takes in one declaration of the page. */
  inspect(property: string, value: string, rule: DeclarationSource): void {
    if (isVariable(property)) this.#inspectVariable(property, value);
    if (isVarDependant(value)) this.#inspectVarDependant(property, value, rule);
  }

  #getContent(value: string): ValueContent {
    let content = this.#contents.get(value);
    if (!content) {
      content = readContent(value);
      this.#contents.set(value, content);
    }
    return content;
  }

  /** Draws the conclusions; gives the variables of which something new is known since last time. */
  resolve(): string[] {
    this.#contents.clear();
    if (!this.#hasNews) return [];
    this.#hasNews = false;
    this.#spreadTypes(this.#references.keys());
    this.#resolveUnknownVars();
    this.#imageHolders = this.#findHolders((name) => this.has(name, VAR_TYPE_BG_IMG));
    const changed = [...this.#changedVars].filter((name) =>
      tellsMore(this.#getUse(name), this.#keptUses.get(name)),
    );
    this.#changedVars.clear();
    return changed;
  }

  #inspectVariable(name: string, value: string): void {
    this.declare(name);
    if (value.includes('invert(') && invertsIcons(value)) this.#inversions.add(name);
    if (this.#definedVars.has(name)) return;
    const { hasImage, hasColor } = this.#getContent(value);
    if (hasImage) {
      this.#addTypes(name, VAR_TYPE_BG_IMG);
    } else if (hasColor) {
      if (!this.has(name, ANY_COLOR_TYPE)) this.#unknownColorVars.add(name);
      this.#hasNews = true;
    } else {
      return;
    }
    this.#definedVars.add(name);
  }

  #inspectVarDependant(property: string, value: string, rule: DeclarationSource): void {
    if (!isVariable(property)) {
      for (const { text, role } of getValueParts(property, value, rule)) this.#addUses(text, role);
      if (isPaint(property)) this.#addUses(value, 'background');
      return;
    }
    for (const { name, channelFunction } of this.#getContent(value).references) {
      if (channelFunction) this.#setChannelFunction(name, channelFunction);
      if (this.#references.get(property)?.has(name)) continue;
      this.#hasNews = true;
      addToSet(this.#references, property, name);
      addToSet(this.#users, name, property);
    }
  }

  #addUses(value: string, role: ValuePart['role']): void {
    for (const { name, channelFunction } of this.#getContent(value).references) {
      if (channelFunction) this.#setChannelFunction(name, channelFunction);
      if (role !== 'layers') {
        this.#addTypes(name, colorRoles[role].type);
      } else if (channelFunction) {
        this.#addTypes(name, VAR_TYPE_BG_COLOR);
      } else if (!this.has(name, VAR_TYPE_BG_COLOR | VAR_TYPE_BG_IMG)) {
        this.#unknownBgVars.add(name);
        this.#hasNews = true;
      }
    }
  }

  #setChannelFunction(name: string, channelFunction: string): void {
    if (this.#channelFunctions.has(name)) return;
    this.#channelFunctions.set(name, channelFunction);
    this.#changedVars.add(name);
    this.#hasNews = true;
  }

  #addTypes(name: string, types: number): void {
    const previous = this.#get(name);
    if ((previous | types) === previous) return;
    this.#types.set(name, previous | types);
    this.#changedVars.add(name);
    this.#hasNews = true;
    this.#unknownColorVars.delete(name);
  }

  /** Variables are used for whatever those that refer to them are used for. */
  #spreadTypes(names: Iterable<string>): void {
    const pending = [...names];
    for (let name = pending.pop(); name !== undefined; name = pending.pop()) {
      const channelFunction = this.#channelFunctions.get(name);
      for (const reference of this.#references.get(name) ?? []) {
        const types = this.#getTypesFor(reference, name);
        const hasNewTypes = (this.#get(reference) | types) !== this.#get(reference);
        const hasNewFunction = channelFunction && !this.#channelFunctions.has(reference);
        if (hasNewTypes) this.#addTypes(reference, types);
        if (hasNewFunction) this.#setChannelFunction(reference, channelFunction);
        if (hasNewTypes || hasNewFunction) pending.push(reference);
      }
    }
  }

  #getTypesFor(reference: string, user: string): number {
    const types = this.#get(user);
    // A colour in an image is that of a gradient.
    const isGradientColor = (types & VAR_TYPE_BG_IMG) !== 0 && this.#isColor(reference);
    return isGradientColor ? (types & ~VAR_TYPE_BG_IMG) | VAR_TYPE_BG_COLOR : types;
  }

  #isColor(name: string): boolean {
    return (
      this.#unknownColorVars.has(name) ||
      this.#channelFunctions.has(name) ||
      getInitialColor(name) !== undefined ||
      this.has(name, ANY_COLOR_TYPE)
    );
  }

  #resolveUnknownVars(): void {
    if (this.#unknownBgVars.size === 0) return;
    const imageHolders = this.#findHolders((name) => this.has(name, VAR_TYPE_BG_IMG));
    const colorHolders = this.#findHolders((name) => this.#isColor(name));
    const resolved: string[] = [];
    for (const name of this.#unknownBgVars) {
      if (imageHolders.has(name)) {
        this.#addTypes(name, VAR_TYPE_BG_IMG);
      } else if (colorHolders.has(name)) {
        this.#addTypes(name, VAR_TYPE_BG_COLOR);
      } else {
        continue;
      }
      this.#unknownBgVars.delete(name);
      resolved.push(name);
    }
    this.#spreadTypes(resolved);
  }

  /** Gives the variables that are so, or whose values lead to one: for all at once, as chains can be long. */
  #findHolders(isWanted: (name: string) => boolean): ReadonlySet<string> {
    const names = new Set([...this.#types.keys(), ...this.#users.keys(), ...this.#unknownBgVars]);
    return walk(this.#users, [...names].filter(isWanted));
  }
}

function tellsMore({ types, channelFunction }: VariableUse, other?: VariableUse): boolean {
  const hasNewFunction = channelFunction && channelFunction !== other?.channelFunction;
  return Boolean(hasNewFunction) || (types & ~(other?.types ?? 0)) !== 0;
}

function readContent(value: string): ValueContent {
  const hasImage = imageValue.test(value);
  const references: ColorReference[] = [];
  if (isVarDependant(value)) {
    iterateColorVariables(value, (name, channelFunction) => {
      references.push({ name, channelFunction });
    });
  }
  return { hasImage, hasColor: !hasImage && holdsColor(value), references };
}

export function addToSet<Key, Value>(sets: Map<Key, Set<Value>>, key: Key, value: Value): void {
  const set = sets.get(key);
  if (set) set.add(value);
  else sets.set(key, new Set([value]));
}

/** Every name that can be reached, the first ones included. */
function walk(
  edges: ReadonlyMap<string, Iterable<string>>,
  starts: readonly string[],
): ReadonlySet<string> {
  const visited = new Set(starts);
  for (const name of visited) {
    for (const next of edges.get(name) ?? []) visited.add(next);
  }
  return visited;
}

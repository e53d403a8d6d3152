// Finds out what each custom property of the page is used for (a background, a text, a border, an
// image) and themes it for each of these roles, as a companion property of its own. Values that refer
// to custom properties then refer to the companions of their role.
import type { RGBAColor } from '../../../shared/colors/parse.ts';
import { removeCSSComments } from '../../../shared/css-text.ts';
import type { VariableUse } from '../../../shared/messages.ts';
import type { ThemeRecord } from '../../../shared/settings.ts';
import { iterateCSSDeclarations } from '../../dom/css-rules.ts';
import { IterableWeakSet } from '../../dom/iterable-weak-set.ts';
import { getBgImageModifier, resolveImages } from '../images/background-images.ts';
import { requestFilter } from '../images/text-beside-images.ts';
import { colorModifiers, writeGroundShade } from '../values/color-modifiers.ts';
import { modifyLiveColor } from '../values/color-palette.ts';
import { type ValuePart, getPropertyRole, getValueParts } from '../values/property-roles.ts';
import { getFilterModifier } from '../source/icon-filters.ts';
import { findDifference } from '../source/list-difference.ts';
import { PROPERTY_PREFIX } from '../marks.ts';
import type { SourceRule } from '../source/source-rules.ts';
import { readSourceSheet } from '../source/source-sheet.ts';
import type {
  CSSValueModifier,
  ColorRole,
  DeclarationSource,
  FilterType,
  VariableDeclaration,
  VariableDefinition,
} from '../types.ts';
import { addInitialValue } from './initial-colors.ts';
import { addLocalProperty } from './local-properties.ts';
import { iterateColorVariables, themeChannelList, themeVarValue } from './var-dependent-values.ts';
import type { ColorWriter } from './var-dependent-values.ts';
import { findReferences, isVariable, writeReference } from './var-references.ts';
import {
  ANY_COLOR_TYPE,
  BG_IMG_PREFIX,
  VAR_TYPE_BG_COLOR,
  VAR_TYPE_BG_IMG,
  colorRoles,
  isTextColorProperty,
} from './var-roles.ts';
import { VariableTypes, addToSet } from './var-types.ts';

type TypeChangeCallback = () => void;

/**
 * Names the variables that have new roles, and those that the page has declared since a rule that refers
 * to them was themed.
 */
export type SheetCallback = (names: readonly string[], lateNames: readonly string[]) => void;

/** On this marketplace, undefined properties stand for no background at all. */
const shouldSetDefaultColor = !/^www\.ebay\.|\.ebay\./.test(location.hostname);

const white: RGBAColor = { r: 255, g: 255, b: 255, a: 1 };
const black: RGBAColor = { r: 0, g: 0, b: 0, a: 1 };

export class VariablesStore {
  #types = new VariableTypes();
  #rulesQueue = new Set<CSSRuleList>();
  #inlineStyleQueue: CSSStyleDeclaration[] = [];
  /** A sheet is queued again with every rule that joins it. */
  #inspectedRules = new WeakMap<CSSRuleList, readonly SourceRule[]>();
  #rootStyleText = '';
  #rootVarsText = '';
  #typeChangeSubscriptions = new Map<string, Set<TypeChangeCallback>>();
  readonly #sheetCallbacks = new Set<SheetCallback>();
  /** What the analysis of a variable's image asks for. */
  #varFilterTypes = new Map<string, FilterType>();
  /** Rules whose images come from a variable. */
  readonly #imageRules = new Map<string, IterableWeakSet<DeclarationSource>>();
  /** Variables with a painted image, which no content shows. */
  readonly #paintedVars = new Set<string>();
  #onRootVariableDefined: TypeChangeCallback | null = null;

  clear(): void {
    this.#types = new VariableTypes();
    this.#rulesQueue.clear();
    this.#inlineStyleQueue = [];
    this.#inspectedRules = new WeakMap();
    this.#rootStyleText = '';
    this.#typeChangeSubscriptions.clear();
    this.#varFilterTypes.clear();
    this.#imageRules.clear();
    this.#paintedVars.clear();
  }

  /** An image that a dark theme inverts stays as it is in a light one. */
  clearFilterTypes(): void {
    this.#varFilterTypes.clear();
  }

  addRulesForMatching(rules: CSSRuleList): void {
    this.#rulesQueue.add(rules);
  }

  addInlineStyleForMatching(style: CSSStyleDeclaration): void {
    this.#inlineStyleQueue.push(style);
  }

  /** Works out the roles that the queued styles reveal, and reports those that are new. */
  matchVariablesAndDependents(): void {
    const isRootChanged = this.#readRootStyleText();
    if (!isRootChanged && this.#rulesQueue.size === 0 && this.#inlineStyleQueue.length === 0) {
      return;
    }
    if (isRootChanged) this.#inlineStyleQueue.unshift(document.documentElement.style);
    this.#inspectQueues();
    this.#reportTypeChanges(this.#types.resolve(), this.#types.takeLateVars());
  }

  #readRootStyleText(): boolean {
    const text = document.documentElement.getAttribute('style') ?? '';
    if (text === this.#rootStyleText) return false;
    this.#rootStyleText = text;
    return text.includes('--');
  }

  #inspectQueues(): void {
    for (const list of this.#rulesQueue) {
      const { rules, propertyRules } = readSourceSheet(list);
      for (const { name, inherits, initialValue } of propertyRules) {
        if (!inherits) addLocalProperty(name);
        addInitialValue(name, initialValue);
        if (initialValue !== null) this.#types.declare(name);
      }
      const { start, newEnd } = findDifference(this.#inspectedRules.get(list) ?? [], rules);
      for (const rule of rules.slice(start, newEnd)) {
        for (const { property, value } of rule.reading.declarations) {
          this.#types.inspect(property, cleanValue(value), rule);
        }
      }
      this.#inspectedRules.set(list, rules);
    }
    for (const style of this.#inlineStyleQueue) {
      const source = { style, text: style.cssText };
      iterateCSSDeclarations(
        style,
        (property, value) => this.#types.inspect(property, cleanValue(value), source),
        isPageProperty,
      );
    }
    this.#rulesQueue.clear();
    this.#inlineStyleQueue = [];
  }

  #reportTypeChanges(names: readonly string[], lateNames: readonly string[] = []): void {
    const callbacks = new Set(
      [...names, ...lateNames].flatMap((name) => [
        ...(this.#typeChangeSubscriptions.get(name) ?? []),
      ]),
    );
    for (const callback of callbacks) callback();
    if (names.length + lateNames.length === 0) return;
    this.#sheetCallbacks.forEach((callback) => callback(names, lateNames));
  }

  /** Gives what the page uses its variables for. */
  getUses(): Map<string, VariableUse> {
    return this.#types.getUses();
  }

  /** Counts on what another page has told, until the next call. */
  setKeptUses(uses: ReadonlyMap<string, VariableUse>): void {
    this.#reportTypeChanges(this.#types.setKeptUses(uses));
  }

  /** Whether the page uses a variable for anything that is themed. */
  hasRole(name: string): boolean {
    return this.#types.needs(name, ANY_COLOR_TYPE | VAR_TYPE_BG_IMG);
  }

  /** Whether something was themed as if the page did not declare the variable, as far as is known. */
  isMissed(name: string): boolean {
    return this.#types.isMissed(name);
  }

  /** For a sheet, which defines thousands of variables: one callback hears of them all. */
  watchTypeChanges(callback: SheetCallback): void {
    this.#sheetCallbacks.add(callback);
  }

  unwatchTypeChanges(callback: SheetCallback): void {
    this.#sheetCallbacks.delete(callback);
  }

  subscribeForVarTypeChange(name: string, callback: TypeChangeCallback): void {
    addToSet(this.#typeChangeSubscriptions, name, callback);
  }

  unsubscribeFromVariableTypeChanges(name: string, callback: TypeChangeCallback): void {
    const callbacks = this.#typeChangeSubscriptions.get(name);
    callbacks?.delete(callback);
    if (callbacks?.size === 0) this.#typeChangeSubscriptions.delete(name);
  }

  /** Themes a definition: one companion for each role of the variable that is known by then. */
  getModifierForVariable(definition: VariableDefinition): CSSValueModifier<VariableDeclaration[]> {
    const { rule, sourceValue } = definition;
    const source = { ...definition, sourceValue: resolveImages(cleanValue(sourceValue), rule) };
    return (theme) => this.#getCompanions(source, theme);
  }

  #getCompanions(definition: VariableDefinition, theme: ThemeRecord): VariableDeclaration[] {
    const { varName, sourceValue } = definition;
    const companions: VariableDeclaration[] = this.#getColorCompanions(varName, sourceValue, theme);
    if (this.#types.needs(varName, VAR_TYPE_BG_IMG)) {
      const value = this.#getThemedImage(definition, theme);
      if (value) companions.push({ property: BG_IMG_PREFIX + varName, value });
    }
    return companions;
  }

  #getColorCompanions(
    name: string,
    value: string,
    theme: ThemeRecord,
  ): Array<{ property: string; value: string }> {
    return allColorRoles
      .filter((role) => this.#types.needs(name, colorRoles[role].type))
      .map((role) => {
        const writer = createColorWriter(role, theme);
        const channels = themeChannelList(value, this.#types.getChannelFunction(name), writer);
        return {
          property: writer.getCompanion(name),
          value: channels ?? themeVarValue(value, writer),
        };
      });
  }

  #getThemedImage(
    { varName, sourceValue, rule, context }: VariableDefinition,
    theme: ThemeRecord,
  ): VariableDeclaration['value'] | null {
    // An image can stand beside a colour, or give way to one in another rule.
    const value = themeVarValue(sourceValue, this.#createLayerWriter(theme));
    const request = (type: FilterType): void => this.setVarFilterType(varName, type);
    const modifier = getBgImageModifier(value, rule, context, {
      canPaint: () => this.#canPaint(varName),
      requestFilter: rule.selectorText ? request : undefined,
    });
    return typeof modifier === 'function' ? modifier(theme) : modifier;
  }

  #canPaint(name: string): boolean {
    const canPaint = this.#getImageRules(name).every(({ style }) => !showsInContent(style));
    if (canPaint) this.#paintedVars.add(name);
    return canPaint;
  }

  /** Themes a value that refers to variables; nothing when the property has no colour. */
  getModifierForVarDependant(
    property: string,
    sourceValue: string,
    rule: DeclarationSource,
  ): CSSValueModifier<string> | null {
    if (property === 'filter') {
      return getFilterModifier(sourceValue, (token) =>
        findReferences(token).some((name) => this.#types.holdsInversion(name)),
      );
    }
    if (rule.selectorText && getPropertyRole(property) === 'layers') {
      this.#watchFilterVars(sourceValue, rule);
    }
    const value = resolveImages(cleanValue(sourceValue), rule);
    const parts = getValueParts(property, value, rule);
    if (parts.length === 0) return null;
    return (theme) =>
      parts
        .map(({ text, role }) => themeVarValue(text, this.#createWriter(property, role, theme)))
        .join(' ');
  }

  #createWriter(property: string, role: ValuePart['role'], theme: ThemeRecord): ColorWriter {
    if (role === 'layers') return this.#createLayerWriter(theme);
    return {
      ...createColorWriter(role, theme),
      // Where the page leaves out a variable that it defines elsewhere, it wants no colour.
      getDefaultValue: (name) =>
        this.#types.isDeclared(name, colorRoles[role].type)
          ? null
          : getDefaultValue(property, role, theme),
    };
  }

  /** Whether a declaration shows an image, which can come from a variable. */
  showsImage(property: string, value: string): boolean {
    if (getPropertyRole(property) !== 'layers') return false;
    if (value.includes('url(')) return true;
    return findReferences(value).some((name) => this.#types.holdsImage(name));
  }

  #createLayerWriter(theme: ThemeRecord): ColorWriter {
    return {
      ...createColorWriter('background', theme),
      writeReference: (name, fallback) => this.#writeLayerReference(name, fallback),
    };
  }

  /**
   * While it is not known whether the variable holds a colour or an image, either companion may still
   * be defined; until then the page's own value shows.
   */
  #writeLayerReference(name: string, fallback: string | null): string {
    const colorCompanion = colorRoles.background.prefix + name;
    const ownValue = writeReference(name, fallback);
    if (this.#types.has(name, VAR_TYPE_BG_COLOR)) {
      return writeReference(colorCompanion, fallback ?? ownValue);
    }
    return writeReference(colorCompanion, writeReference(BG_IMG_PREFIX + name, ownValue));
  }

  /** Asks for a filter on all that show a variable's image. */
  setVarFilterType(name: string, type: FilterType): void {
    this.#varFilterTypes.set(name, type);
    for (const rule of this.#getImageRules(name)) requestFilter(rule, type);
  }

  #getImageRules(name: string): DeclarationSource[] {
    return this.#types.getUsers(name).flatMap((user) => [...(this.#imageRules.get(user) ?? [])]);
  }

  #watchFilterVars(value: string, rule: DeclarationSource): void {
    iterateColorVariables(value, (dependency) => {
      // Most hold colours, and pages that make new names in each view would fill the memory.
      if (this.#types.has(dependency, VAR_TYPE_BG_COLOR)) return;
      const rules = this.#imageRules.get(dependency) ?? new IterableWeakSet();
      this.#imageRules.set(dependency, rules);
      rules.add(rule);
      if (this.#paintedVars.size > 0 && showsInContent(rule.style)) {
        const names = this.#types.getReferences(dependency);
        this.#reportTypeChanges(names.filter((name) => this.#paintedVars.delete(name)));
      }
      if (this.#varFilterTypes.size === 0) return;
      for (const name of this.#types.getReferences(dependency)) {
        const type = this.#varFilterTypes.get(name);
        if (type) requestFilter(rule, type);
      }
    });
  }

  setOnRootVariableChange(callback: TypeChangeCallback): void {
    this.#onRootVariableDefined = callback;
  }

  /** Writes the companions of the variables that the page sets on its root element itself. */
  putRootVars(styleElement: HTMLStyleElement, theme: ThemeRecord): void {
    const companions = new Map<string, string>();
    const addCompanions = (property: string, value: string): void => {
      if (!isVariable(property)) return;
      if (this.#onRootVariableDefined) {
        this.subscribeForVarTypeChange(property, this.#onRootVariableDefined);
      }
      for (const companion of this.#getColorCompanions(property, cleanValue(value), theme)) {
        companions.set(companion.property, companion.value);
      }
    };
    const { documentElement: root } = document;
    if (root.hasAttribute('style')) {
      iterateCSSDeclarations(root.style, addCompanions, isPageProperty);
    }
    const lines = [...companions].map(([property, value]) => `    ${property}: ${value};`);
    const text = [':root {', ...lines, '}'].join('\n');
    const { sheet } = styleElement;
    if (!sheet) {
      styleElement.textContent = text;
      return;
    }
    // Pages write pointer positions there in every frame, and each new rule restyles the whole page.
    if (sheet.cssRules.length > 0 && this.#rootVarsText === text) return;
    this.#rootVarsText = text;
    if (sheet.cssRules.length > 0) sheet.deleteRule(0);
    sheet.insertRule(text);
  }
}

export const variablesStore = new VariablesStore();

/** The themed values of elements stand in their styles, beside the page's own. */
function isPageProperty(property: string): boolean {
  return !property.startsWith(PROPERTY_PREFIX);
}

/** The browser keeps the comments that stand in a value with custom properties. */
function cleanValue(value: string): string {
  return value.includes('/*') ? removeCSSComments(value).trim() : value;
}

/** Neither property shows a painted image. */
function showsInContent({ content, listStyleImage }: CSSStyleDeclaration): boolean {
  return content.includes('var(') || listStyleImage.includes('var(');
}

const allColorRoles = Object.keys(colorRoles) as ColorRole[];

function createColorWriter(role: ColorRole, theme: ThemeRecord): ColorWriter {
  const { prefix } = colorRoles[role];
  const modifyColor = colorModifiers[role];
  return {
    writeColor: (color) => modifyColor(color, theme),
    writeLiveColor: (color) => modifyLiveColor(color, role, theme),
    getCompanion: (variable) => prefix + variable,
    writeShade: role === 'background' && theme.mode === 1 ? writeGroundShade : undefined,
  };
}

/** For variables that are defined where the theme can't see it. */
function getDefaultValue(property: string, role: ColorRole, theme: ThemeRecord): string | null {
  if (property === 'background-color') {
    return shouldSetDefaultColor ? colorModifiers[role](white, theme) : 'transparent';
  }
  return isTextColorProperty(property) ? colorModifiers[role](black, theme) : null;
}

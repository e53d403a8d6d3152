import type { ThemeRecord } from '../../../shared/settings.ts';
import { variablesStore } from '../variables/custom-properties.ts';
import { getModifiableCSSDeclaration } from '../source/declaration-modifier.ts';
import { lookForChanges } from '../drawings/drawing-looks.ts';
import { getShownName } from '../drawings/editor-grounds.ts';
import { getPaintCopies } from '../drawings/paint-copies.ts';
import { isPaint, OWN_BACKGROUND } from '../drawings/paints.ts';
import { getInkDeclarations } from '../source/gradient-text.ts';
import { ICON_MARK, setsTextColor } from '../source/icon-filters.ts';
import { shouldIgnoreImage } from '../images/background-images.ts';
import type { ReadDeclaration } from '../source/rule-declarations.ts';
import type { SourceRule } from '../source/source-rules.ts';
import { findReferences } from '../variables/var-references.ts';
import type { RenderContext, VariableDeclaration } from '../types.ts';

export interface Rendering {
  readonly theme: ThemeRecord;
  readonly context: RenderContext;
  /** The value of an image can come late. */
  readonly onLateValue: () => void;
}

/** The changed declarations of one source rule under one theme. */
export class WrittenRule {
  readonly source: SourceRule;
  /** Whether it has to be written again. */
  hasLateValues = false;
  readonly #texts: string[] = [];
  readonly #rendering: Rendering;

  constructor(source: SourceRule, rendering: Rendering) {
    this.source = source;
    this.#rendering = rendering;
    for (const declaration of source.reading.declarations) {
      if (declaration.property.startsWith('--')) this.#addVariable(declaration);
      else this.#addDeclaration(declaration);
    }
  }

  get groups(): readonly string[] {
    return this.source.groups;
  }

  get isEmpty(): boolean {
    return this.#texts.every((text) => text === '');
  }

  get text(): string {
    return this.#texts.join(' ');
  }

  setsAny(properties: ReadonlySet<string>): boolean {
    if (properties.size === 0) return false;
    return this.source.reading.declarations.some(({ property }) => properties.has(property));
  }

  refersToAny(variables: ReadonlySet<string>): boolean {
    if (variables.size === 0) return false;
    return this.source.reading.declarations.some(({ value }) =>
      findReferences(value).some((name) => variables.has(name)),
    );
  }

  #addDeclaration({ property, value, important }: ReadDeclaration): void {
    // A copy of a sign that is text, or of none, would win over the next rule's.
    if (property === 'content' && !variablesStore.showsImage(property, value)) return;
    const { theme, context } = this.#rendering;
    if (theme.mode === 1) {
      for (const ink of getInkDeclarations(property, value)) this.#add(ink, important);
      if (this.#hasLightSigns(property, value)) {
        this.#add({ property: ICON_MARK, value: '' }, important);
      }
      if (property === 'background-color' || property === 'background') {
        this.#add({ property: OWN_BACKGROUND, value }, important);
      }
    }
    if (isPaint(property)) {
      lookForChanges();
      for (const copy of getPaintCopies(property, value, this.source, context, theme)) {
        this.#add(copy, important);
      }
    }
    const declaration = getModifiableCSSDeclaration(
      property,
      value,
      this.source,
      variablesStore,
      context,
      important,
    );
    if (!declaration) return;
    const themed =
      typeof declaration.value === 'function' ? declaration.value(theme) : declaration.value;
    if (Array.isArray(themed)) return;
    const isShown = important && isPaint(property) && typeof themed === 'string';
    const text = isShown ? `var(${getShownName(property)}, ${themed})` : themed;
    this.#add({ property: declaration.property, value: text }, important);
  }

  /** Whether what the rule draws is light by the theme, so that the page's inversion must end. */
  #hasLightSigns(property: string, value: string): boolean {
    if (property === 'filter') return setsTextColor(this.source.text);
    const { ignoreImageSelectors } = this.#rendering.context;
    return (
      variablesStore.showsImage(property, value) &&
      !shouldIgnoreImage(this.source.selectorText, ignoreImageSelectors)
    );
  }

  /** One that nobody uses yet has no companions: the sheet is told when that changes. */
  #addVariable({ property, value, important }: ReadDeclaration): void {
    if (!variablesStore.hasRole(property)) return;
    const { theme, context } = this.#rendering;
    const definition = { varName: property, sourceValue: value, rule: this.source, context };
    for (const companion of variablesStore.getModifierForVariable(definition)(theme)) {
      this.#add(companion, important);
    }
  }

  #add({ property, value }: VariableDeclaration, important: boolean): void {
    const write = (text: string): string =>
      `${property}: ${text}${important ? ' !important' : ''};`;
    if (typeof value === 'string') {
      this.#texts.push(write(value));
      return;
    }
    const index = this.#texts.push('') - 1;
    value.then(
      (text) => {
        if (!text) return;
        this.#texts[index] = write(text);
        this.hasLateValues = true;
        this.#rendering.onLateValue();
      },
      // Without its value the declaration stays as the page wrote it.
      () => {},
    );
  }
}

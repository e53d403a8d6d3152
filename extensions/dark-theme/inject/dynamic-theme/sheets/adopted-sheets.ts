// Constructed sheets belong to no element. Each gets an override, a constructed sheet too, right
// behind it in every list that it is in: the document's and those of shadow roots. A component's
// sheet is mostly shared by all its shadow roots, and so is its override. Our own rules that hold for
// every root of a kind come last in the list, where a style element of ours would be taken for the
// component's.
import type { ThemeRecord } from '../../../shared/settings.ts';
import { isStyleRule } from '../../dom/css-rules.ts';
import { readRules } from './css-loader.ts';
import { createOwnAdoptedSheet, isOwnAdoptedSheet, writeOwnAdoptedSheet } from './own-sheets.ts';
import { createPacedUpdate } from '../timing/paced-update.ts';
import { limitToScreen } from './screen-media.ts';
import { createStyleSheetModifier } from './sheet-modifier.ts';
import { type Root, setAdoptedSheets } from './stand-in-sheets.ts';
import { watchSheets } from './sheet-watcher.ts';
import type { AdoptedStyleSheetManager } from '../types.ts';

export function canHaveAdoptedStyleSheets(root: Root): boolean {
  return Array.isArray(root.adoptedStyleSheets);
}

class AdoptedOverride {
  readonly sheet = createOwnAdoptedSheet();
  readonly users = new Set<AdoptedStyleSheetManager>();
  /** None while the source may have changes that are not in the override. */
  #writtenFor: { theme: ThemeRecord; imageSelectors: string } | null = null;
  readonly #source: CSSStyleSheet;
  readonly #modifier = createStyleSheetModifier();

  constructor(source: CSSStyleSheet) {
    this.#source = source;
  }

  update(theme: ThemeRecord, ignoreImageSelectors: readonly string[]): void {
    const { media, disabled } = this.#source;
    if (this.sheet.disabled !== disabled) this.sheet.disabled = disabled;
    const screenMedia = limitToScreen(media);
    if (this.sheet.media.mediaText !== screenMedia) this.sheet.media.mediaText = screenMedia;
    const imageSelectors = ignoreImageSelectors.join();
    const last = this.#writtenFor;
    if (last?.theme === theme && last.imageSelectors === imageSelectors) return;
    const sourceCSSRules = readRules(this.#source);
    // A text that is still being read is reported when it is there.
    if (!sourceCSSRules) return;
    this.#modifier.modifySheet({
      sourceCSSRules,
      theme,
      ignoreImageSelectors,
      force: false,
      isCancelled: () => this.users.size === 0,
      prepareSheet: (css) => {
        writeOwnAdoptedSheet(this.sheet, css);
        return this.sheet;
      },
    });
    this.#writtenFor = { theme, imageSelectors };
  }

  expectChange(): void {
    this.#writtenFor = null;
  }

  leave(user: AdoptedStyleSheetManager): void {
    this.users.delete(user);
    if (this.users.size > 0) return;
    this.#modifier.stop();
    overridesBySource.delete(this.#source);
  }
}

const overridesBySource = new WeakMap<CSSStyleSheet, AdoptedOverride>();

function getOverride(source: CSSStyleSheet): AdoptedOverride {
  let override = overridesBySource.get(source);
  if (!override) {
    override = new AdoptedOverride(source);
    overridesBySource.set(source, override);
  }
  return override;
}

export function createAdoptedStyleSheetOverride(
  root: Root,
  ownSheets: readonly CSSStyleSheet[],
): AdoptedStyleSheetManager {
  const watching = new AbortController();
  let overrides = new Set<AdoptedOverride>();

  const getSources = (): CSSStyleSheet[] =>
    root.adoptedStyleSheets.filter((sheet) => !isOwnAdoptedSheet(sheet));

  const manager: AdoptedStyleSheetManager = {
    render(theme, ignoreImageSelectors) {
      const sources = getSources();
      const oldOverrides = overrides;
      overrides = new Set(sources.map(getOverride));
      for (const override of overrides) {
        override.users.add(manager);
        override.update(theme, ignoreImageSelectors);
      }
      for (const override of oldOverrides) if (!overrides.has(override)) override.leave(manager);
      const listed = sources.flatMap((sheet, i) =>
        // A sheet that is there twice counts from its last place.
        sources.lastIndexOf(sheet) === i ? [sheet, getOverride(sheet).sheet] : [sheet],
      );
      setAdoptedSheets(root, [...listed, ...ownSheets]);
    },

    watch(callback) {
      const { signal } = watching;
      watchSheets(
        root,
        {
          getState: () => getState(getSources()),
          // The first of all roots with the same sheet writes its override, once for all.
          onReport() {
            getSources().forEach((sheet) => overridesBySource.get(sheet)?.expectChange());
          },
          onChange: createPacedUpdate(() => {
            if (!signal.aborted) callback(getSources());
          }),
        },
        signal,
      );
    },

    destroy() {
      watching.abort();
      overrides.forEach((override) => override.leave(manager));
      overrides.clear();
      setAdoptedSheets(root, getSources());
    },
  };
  return manager;
}

/** What can be compared in every frame: the sheets, and how much is in them. */
function getState(sources: readonly CSSStyleSheet[]): unknown[] {
  return sources.flatMap((sheet) => {
    const { length, 0: first } = readRules(sheet) ?? [];
    // Some components keep all they have in one rule.
    return [sheet, length, length === 1 && isStyleRule(first) ? first.style.length : 0];
  });
}

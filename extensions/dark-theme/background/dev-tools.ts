import { findFixFault } from '../shared/site-fixes/fix-check.ts';
import {
  formatDetectorHints,
  formatDynamicThemeFixes,
  formatInversionFixes,
  formatStaticThemes,
  parseDetectorHints,
  parseDynamicThemeFixes,
  parseInversionFixes,
  parseStaticThemes,
} from '../shared/site-fixes/vocabularies.ts';
import { getDuration } from '../shared/time-windows.ts';
import type { DevToolsConfigType } from '../shared/ui-data.ts';
import { ConfigManager } from './config-manager.ts';
import type { SiteFixesFile } from './config-manager.ts';
import { PersistentStorageWrapper, TempStorage } from './dev-tools-store.ts';
import type { DevToolsStore } from './dev-tools-store.ts';

interface EditableFile {
  storageKey: string;
  file: SiteFixesFile;
  /** Brings blocks, commands and CSS into the order and form that the data files have. */
  normalize: (text: string) => string;
}

const editableFiles: Record<DevToolsConfigType, EditableFile> = {
  dynamic: {
    storageKey: 'dev_dynamic_theme_fixes',
    file: 'dynamicThemeFixes',
    normalize: (text) => formatDynamicThemeFixes(parseDynamicThemeFixes(text)),
  },
  filter: {
    storageKey: 'dev_inversion_fixes',
    file: 'inversionFixes',
    normalize: (text) => formatInversionFixes(parseInversionFixes(text)),
  },
  static: {
    storageKey: 'dev_static_themes',
    file: 'staticThemes',
    normalize: (text) => formatStaticThemes(parseStaticThemes(text)),
  },
  detector: {
    storageKey: 'dev_detector_hints',
    file: 'detectorHints',
    normalize: (text) => formatDetectorHints(parseDetectorHints(text)),
  },
};

const RELOAD_PAUSE = getDuration({ minutes: 10 });

/** The site fixes that a developer edits: their texts go before the loaded data files. */
export class DevTools {
  static #store: DevToolsStore;
  static #onChange: () => void;
  static #isReloadDue = true;

  /** Puts the stored texts in force. `onChange` runs after each later change of them. */
  static async init(onChange: () => void): Promise<void> {
    DevTools.#store = browser.storage?.local ? new PersistentStorageWrapper() : new TempStorage();
    DevTools.#onChange = onChange;
    await Promise.all(
      Object.values(editableFiles).map(async ({ storageKey, file }) => {
        const text = await DevTools.#store.get(storageKey);
        if (text) ConfigManager.setOverride(file, text);
      }),
    );
  }

  /** Gives the failure when the text can't be used; nothing has changed then. */
  static applyFixes(type: DevToolsConfigType, text: string): Error | null {
    try {
      const { storageKey, file, normalize } = getEditableFile(type);
      // An empty text brings back the loaded file.
      const fault = text.trim() ? findFixFault(type, text) : null;
      if (fault) return new Error(fault);
      const normalized = normalize(text);
      ConfigManager.setOverride(file, normalized);
      void DevTools.#store.set(storageKey, normalized);
      DevTools.#onChange();
      return null;
    } catch (error) {
      return error instanceof Error ? error : new Error(String(error));
    }
  }

  static resetFixes(type: DevToolsConfigType): void {
    if (!Object.hasOwn(editableFiles, type)) return;
    const { storageKey, file } = editableFiles[type];
    void DevTools.#store.remove(storageKey);
    ConfigManager.setOverride(file, null);
    DevTools.#onChange();
  }

  static getDynamicThemeFixesText(): Promise<string> {
    return DevTools.#getText('dynamic');
  }

  static getInversionFixesText(): Promise<string> {
    return DevTools.#getText('filter');
  }

  static getStaticThemesText(): Promise<string> {
    return DevTools.#getText('static');
  }

  static getDetectorHintsText(): Promise<string> {
    return DevTools.#getText('detector');
  }

  /** The developer's text, else that of the data file, of which a newer one may follow. */
  static async #getText(type: DevToolsConfigType): Promise<string> {
    const { storageKey, file, normalize } = editableFiles[type];
    const saved = await DevTools.#store.get(storageKey);
    if (!saved) void DevTools.#reloadConfig();
    return normalize(saved || ConfigManager.getSiteFixesText(file));
  }

  /** One load serves the developer page for a while, as it asks for all texts at every change. */
  static async #reloadConfig(): Promise<void> {
    if (!DevTools.#isReloadDue) return;
    DevTools.#isReloadDue = false;
    setTimeout(() => {
      DevTools.#isReloadDue = true;
    }, RELOAD_PAUSE);
    const textsBefore = joinTextsInForce();
    await ConfigManager.load();
    if (joinTextsInForce() !== textsBefore) DevTools.#onChange();
  }
}

function joinTextsInForce(): string {
  return Object.values(editableFiles)
    .map(({ file }) => ConfigManager.getSiteFixesText(file))
    .join('');
}

function getEditableFile(type: DevToolsConfigType): EditableFile {
  if (!Object.hasOwn(editableFiles, type)) throw new Error(`Unknown type of fixes: ${type}`);
  return editableFiles[type];
}

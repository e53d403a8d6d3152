import { CONFIG_URL_BASE, isPlaceholderAddress } from '../shared/build-constants.ts';
import { DEFAULT_COLORSCHEME, parseColorSchemeConfig } from '../shared/color-scheme-file.ts';
import type { LoadConfigOptions } from '../shared/messages.ts';
import { parseArray } from '../shared/site-fixes/format.ts';
import {
  extractURLsFromSiteFixesConfig,
  indexSitesFixesConfig,
} from '../shared/site-fixes/lookup.ts';
import type { SiteFixesIndex } from '../shared/site-fixes/lookup.ts';
import { indexURLTemplateList, isURLInIndexedList } from '../shared/site-index.ts';
import { getDuration } from '../shared/time-windows.ts';
import type { ColorSchemesRecord } from '../shared/ui-data.ts';
import { readText } from './load-resource.ts';
import { UserStorage } from './user-storage.ts';

export type SiteFixesFile =
  | 'detectorHints'
  | 'dynamicThemeFixes'
  | 'inversionFixes'
  | 'staticThemes';

type DataFileName = 'colorSchemes' | 'darkSites' | SiteFixesFile;

interface DataFile {
  /** In the `config` folder, both the package's and the remote one. */
  fileName: string;
  title: string;
  /** Whether a text is such a file at all, and not some other page that a server answered with. */
  hasContent: (text: string) => boolean;
}

interface SiteFixesText {
  text: string;
  index: SiteFixesIndex;
}

const REMOTE_TIMEOUT_MS = getDuration({ seconds: 10 });

const dataFiles: Record<DataFileName, DataFile> = {
  colorSchemes: {
    fileName: 'color-schemes.nxconf',
    title: 'Color Schemes',
    hasContent: hasColorSchemes,
  },
  darkSites: {
    fileName: 'dark-sites.config',
    title: 'Dark Sites',
    hasContent: hasSites,
  },
  detectorHints: {
    fileName: 'detector-hints.config',
    title: 'Detector Hints',
    hasContent: hasSiteFixes,
  },
  dynamicThemeFixes: {
    fileName: 'dynamic-theme-fixes.config',
    title: 'Dynamic Theme Fixes',
    hasContent: hasSiteFixes,
  },
  inversionFixes: {
    fileName: 'inversion-fixes.config',
    title: 'Inversion Fixes',
    hasContent: hasSiteFixes,
  },
  staticThemes: {
    fileName: 'static-themes.config',
    title: 'Static Themes',
    hasContent: hasSiteFixes,
  },
};

const dataFileNames = Object.keys(dataFiles) as DataFileName[];

/**
 * The data files that say how single sites are themed: the copies in the package or, if the user
 * wishes, newer ones from the maker's repository. A developer's own text goes before a loaded one.
 */
export class ConfigManager {
  static #raw: Partial<Record<DataFileName, string>> = {};
  static #overrides: Partial<Record<SiteFixesFile, string | null>> = {};

  static #loadCount = 0;
  /** The number of the load that each text came with. */
  static #loadOfText: Partial<Record<DataFileName, number>> = {};

  static #colorSchemes = DEFAULT_COLORSCHEME;
  static #darkSites = indexURLTemplateList([]);
  static #siteFixes: Record<SiteFixesFile, SiteFixesText> = {
    detectorHints: indexSiteFixes(''),
    dynamicThemeFixes: indexSiteFixes(''),
    inversionFixes: indexSiteFixes(''),
    staticThemes: indexSiteFixes(''),
  };

  static get COLOR_SCHEMES_RAW(): ColorSchemesRecord {
    return ConfigManager.#colorSchemes;
  }

  static get DETECTOR_HINTS_RAW(): string {
    return ConfigManager.#siteFixes.detectorHints.text;
  }

  static get DETECTOR_HINTS_INDEX(): SiteFixesIndex {
    return ConfigManager.#siteFixes.detectorHints.index;
  }

  static get DYNAMIC_THEME_FIXES_RAW(): string {
    return ConfigManager.#siteFixes.dynamicThemeFixes.text;
  }

  static get DYNAMIC_THEME_FIXES_INDEX(): SiteFixesIndex {
    return ConfigManager.#siteFixes.dynamicThemeFixes.index;
  }

  static get INVERSION_FIXES_RAW(): string {
    return ConfigManager.#siteFixes.inversionFixes.text;
  }

  static get INVERSION_FIXES_INDEX(): SiteFixesIndex {
    return ConfigManager.#siteFixes.inversionFixes.index;
  }

  static get STATIC_THEMES_RAW(): string {
    return ConfigManager.#siteFixes.staticThemes.text;
  }

  static get STATIC_THEMES_INDEX(): SiteFixesIndex {
    return ConfigManager.#siteFixes.staticThemes.index;
  }

  /** The text in force. */
  static getSiteFixesText(file: SiteFixesFile): string {
    return ConfigManager.#siteFixes[file].text;
  }

  static isURLInDarkList(url: string): boolean {
    return isURLInIndexedList(url, ConfigManager.#darkSites);
  }

  /** Without options the settings decide. A file that can't be loaded leaves its data as they are. */
  static async load(options?: LoadConfigOptions): Promise<void> {
    const isLocal = options?.local ?? (await isLocalCopyWanted());
    const load = ++ConfigManager.#loadCount;
    try {
      await Promise.all(dataFileNames.map((name) => ConfigManager.#loadFile(name, isLocal, load)));
    } catch (error) {
      console.error('Fatality', error);
    }
  }

  /** Puts a developer's text in force; null or an empty one gives way to the loaded file again. */
  static setOverride(file: SiteFixesFile, text: string | null): void {
    ConfigManager.#overrides[file] = text;
    ConfigManager.#update(file);
  }

  static async #loadFile(name: DataFileName, isLocal: boolean, load: number): Promise<void> {
    const text = await ConfigManager.#read(name, isLocal);
    // A slow answer must not undo what a later load has brought.
    if (load < (ConfigManager.#loadOfText[name] ?? 0)) return;
    ConfigManager.#loadOfText[name] = load;
    ConfigManager.#raw[name] = text;
    ConfigManager.#update(name);
  }

  static async #read(name: DataFileName, isLocal: boolean): Promise<string> {
    const file = dataFiles[name];
    if (!isLocal && !isPlaceholderAddress(CONFIG_URL_BASE)) {
      try {
        return await readRemoteCopy(file);
      } catch (error) {
        console.error(`${file.title} remote load error`, error);
        const loaded = ConfigManager.#raw[name];
        // It may have come from there, and be newer than the package.
        if (loaded) return loaded;
      }
    }
    return readText(`../config/${file.fileName}`);
  }

  static #update(name: DataFileName): void {
    const text = ConfigManager.#raw[name] ?? '';
    if (name === 'colorSchemes') {
      const { result, error } = parseColorSchemeConfig(text);
      ConfigManager.#colorSchemes = error ? DEFAULT_COLORSCHEME : result;
    } else if (name === 'darkSites') {
      ConfigManager.#darkSites = indexURLTemplateList(parseArray(text));
    } else {
      ConfigManager.#siteFixes[name] = indexSiteFixes(ConfigManager.#overrides[name] || text);
    }
  }
}

async function isLocalCopyWanted(): Promise<boolean> {
  await UserStorage.loadSettings();
  return !UserStorage.settings.syncSitesFixes;
}

async function readRemoteCopy({ fileName, hasContent }: DataFile): Promise<string> {
  const url = `${CONFIG_URL_BASE}/${fileName}?nocache=${Date.now()}`;
  const text = await readText(url, REMOTE_TIMEOUT_MS);
  if (!hasContent(text)) throw new Error(`Nothing usable in ${url}`);
  return text;
}

/** The index points into the text, and its readers expect plain line feeds. */
function indexSiteFixes(rawText: string): SiteFixesText {
  const text = rawText.replaceAll('\r', '');
  return { text, index: indexSitesFixesConfig(text) };
}

function hasSiteFixes(text: string): boolean {
  return extractURLsFromSiteFixesConfig(text).length > 0;
}

/** Any line reads as a site, so markup has to be told apart. */
function hasSites(text: string): boolean {
  return parseArray(text).length > 0 && !text.trimStart().startsWith('<');
}

/** A single fault costs all schemes but the default one. */
function hasColorSchemes(text: string): boolean {
  return parseColorSchemeConfig(text).error === null;
}

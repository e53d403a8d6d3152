import type { SettingsRecord } from './settings.ts';

export interface ColorSchemeEntry {
  backgroundColor: string;
  textColor: string;
}

export interface ColorSchemesRecord {
  light: Record<string, ColorSchemeEntry>;
  dark: Record<string, ColorSchemeEntry>;
}

export interface NewsItemRecord {
  id: string;
  date: string;
  headline: string;
  url: string;
  icon?: string;
  badge?: string;
  read?: boolean;
  displayed?: boolean;
}

/** Command name to shortcut text. */
export type ShortcutsRecord = Record<string, string>;

export interface ActiveTabInfoRecord {
  id: number | null;
  documentId: string | null;
  url: string;
  isInDarkList: boolean;
  /** The browser keeps the content script off the address. */
  isProtected: boolean;
  isInjected: boolean;
  isDarkThemeDetected: true | null;
}

/** Everything that an extension page renders from. */
export interface UIDataRecord {
  isEnabled: boolean;
  isReady: boolean;
  isAllowedFileSchemeAccess: boolean;
  settings: SettingsRecord;
  /** Entries of the site lists that match nothing because they take too long. */
  slowSites: string[];
  /** Newest first. */
  news: NewsItemRecord[];
  shortcuts: ShortcutsRecord;
  colorScheme: ColorSchemesRecord;
  forcedScheme: 'dark' | 'light' | null;
  activeTab: ActiveTabInfoRecord;
  uiHighlights: string[];
}

export type DevToolsConfigType = 'dynamic' | 'filter' | 'static' | 'detector';

/** The texts of the developer-editable data files. */
export type DevToolsDataRecord = Record<DevToolsConfigType, string>;

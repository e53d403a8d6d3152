import { isCSSColorSchemePropSupported, isMacOS, isWindows } from './platform.ts';

export const ThemeEngine = {
  cssFilter: 'cssFilter',
  svgFilter: 'svgFilter',
  staticTheme: 'staticTheme',
  dynamicTheme: 'dynamicTheme',
} as const;

export type ThemeEngine = (typeof ThemeEngine)[keyof typeof ThemeEngine];

export const AutomationMode = {
  NONE: '',
  TIME: 'time',
  SYSTEM: 'system',
  LOCATION: 'location',
} as const;

export type AutomationMode = (typeof AutomationMode)[keyof typeof AutomationMode];

export interface ThemeRecord {
  /** 1 dark, 0 light. */
  mode: 0 | 1;
  /** Percent, like contrast, grayscale and sepia. */
  brightness: number;
  contrast: number;
  grayscale: number;
  sepia: number;
  useFont: boolean;
  fontFamily: string;
  /** Width of the outline around text, in CSS pixels. */
  textStroke: number;
  engine: ThemeEngine;
  /** The static engine's own style sheet; blank for the generated one. */
  stylesheet: string;
  darkSchemeBackgroundColor: string;
  darkSchemeTextColor: string;
  lightSchemeBackgroundColor: string;
  lightSchemeTextColor: string;
  /** Empty for the browser's own scrollbars, "auto" for the theme's colours, or a colour. */
  scrollbarColor: string;
  /** The same for selected text. */
  selectionColor: string;
  styleSystemControls: boolean;
  lightColorScheme: string;
  darkColorScheme: string;
  /** Let the dynamic theme modify a page also while it is hidden. */
  immediateModify: boolean;
}

export interface PresetRecord {
  id: string;
  name: string;
  urls: string[];
  theme: ThemeRecord;
}

export interface CustomThemeRecord {
  url: string[];
  theme: ThemeRecord;
  builtIn?: true;
}

export interface AutomationRecord {
  enabled: boolean;
  mode: AutomationMode;
  /** Switch the extension on and off, or keep it on and switch between dark and light. */
  behavior: 'OnOff' | 'Scheme';
}

/** 24-hour local times such as "9:00". */
export interface ActiveHoursRecord {
  activation: string;
  deactivation: string;
}

export interface LocationRecord {
  latitude: number | null;
  longitude: number | null;
}

export interface SettingsRecord {
  schemeVersion: number;
  enabled: boolean;
  fetchNews: boolean;
  theme: ThemeRecord;
  presets: PresetRecord[];
  customThemes: CustomThemeRecord[];
  enabledByDefault: boolean;
  enabledFor: string[];
  disabledFor: string[];
  changeBrowserTheme: boolean;
  syncSettings: boolean;
  syncSitesFixes: boolean;
  automation: AutomationRecord;
  time: ActiveHoursRecord;
  location: LocationRecord;
  previewNewDesign: boolean;
  previewNewestDesign: boolean;
  enableForPDF: boolean;
  enableForProtectedPages: boolean;
  enableContextMenus: boolean;
  detectDarkTheme: boolean;
}

/** What a page sends: each given top-level value replaces the stored one. */
export type SettingsChange = Partial<SettingsRecord>;

/** What a page sends to change the global theme in part. */
export type ThemeChange = Partial<ThemeRecord>;

export const DEFAULT_COLORS = {
  darkScheme: { background: '#181a1b', text: '#e8e6e3' },
  lightScheme: { background: '#dcdad7', text: '#181a1b' },
} as const;

function getDefaultFontFamily(): string {
  if (isMacOS) return 'Helvetica Neue';
  return isWindows ? 'Segoe UI' : 'Open Sans';
}

export const DEFAULT_THEME: ThemeRecord = {
  mode: 1,
  brightness: 100,
  contrast: 100,
  grayscale: 0,
  sepia: 0,
  useFont: false,
  fontFamily: getDefaultFontFamily(),
  textStroke: 0,
  engine: ThemeEngine.dynamicTheme,
  stylesheet: '',
  darkSchemeBackgroundColor: DEFAULT_COLORS.darkScheme.background,
  darkSchemeTextColor: DEFAULT_COLORS.darkScheme.text,
  lightSchemeBackgroundColor: DEFAULT_COLORS.lightScheme.background,
  lightSchemeTextColor: DEFAULT_COLORS.lightScheme.text,
  scrollbarColor: '',
  selectionColor: 'auto',
  styleSystemControls: !isCSSColorSchemePropSupported,
  lightColorScheme: 'Default',
  darkColorScheme: 'Default',
  immediateModify: false,
};

/** Web applications that draw most of their text on canvases, which only a filter can darken. */
export const filterModeSites = [
  '*.officeapps.live.com',
  '*.sharepoint.com',
  'docs.google.com',
  'onedrive.live.com',
];

const builtInCustomThemes = filterModeSites.map((site): CustomThemeRecord => ({
  url: [site],
  theme: { ...DEFAULT_THEME, engine: ThemeEngine.cssFilter },
  builtIn: true,
}));

export const DEFAULT_SETTINGS: SettingsRecord = {
  schemeVersion: 0,
  enabled: true,
  fetchNews: true,
  theme: DEFAULT_THEME,
  presets: [],
  customThemes: builtInCustomThemes,
  enabledByDefault: true,
  enabledFor: [],
  disabledFor: [],
  changeBrowserTheme: false,
  syncSettings: true,
  syncSitesFixes: false,
  automation: { enabled: false, mode: AutomationMode.NONE, behavior: 'OnOff' },
  time: { activation: '18:00', deactivation: '9:00' },
  location: { latitude: null, longitude: null },
  previewNewDesign: false,
  previewNewestDesign: false,
  enableForPDF: true,
  enableForProtectedPages: false,
  enableContextMenus: false,
  detectDarkTheme: true,
};

import type { SettingsChange, ThemeChange, ThemeRecord } from './settings.ts';
import type { DetectorHintRecord, DynamicThemeFixRecord } from './site-fixes/records.ts';
import type { DevToolsConfigType, UIDataRecord } from './ui-data.ts';

export const MessageTypeUItoBG = {
  GET_DATA: 'ui-bg-get-data',
  GET_DEVTOOLS_DATA: 'ui-bg-get-devtools-data',
  SUBSCRIBE_TO_CHANGES: 'ui-bg-subscribe-to-changes',
  UNSUBSCRIBE_FROM_CHANGES: 'ui-bg-unsubscribe-from-changes',
  CHANGE_SETTINGS: 'ui-bg-change-settings',
  SET_THEME: 'ui-bg-set-theme',
  TOGGLE_ACTIVE_TAB: 'ui-bg-toggle-active-tab',
  MARK_NEWS_AS_READ: 'ui-bg-mark-news-as-read',
  MARK_NEWS_AS_DISPLAYED: 'ui-bg-mark-news-as-displayed',
  LOAD_CONFIG: 'ui-bg-load-config',
  APPLY_DEV_FIXES: 'ui-bg-apply-dev-fixes',
  RESET_DEV_FIXES: 'ui-bg-reset-dev-fixes',
  HIDE_HIGHLIGHTS: 'ui-bg-hide-highlights',
  COLOR_SCHEME_CHANGE: 'ui-bg-color-scheme-change',
} as const;

export const MessageTypeBGtoUI = {
  CHANGES: 'bg-ui-changes',
} as const;

export const MessageTypeBGtoCS = {
  ADD_CSS_FILTER: 'bg-cs-add-css-filter',
  ADD_STATIC_THEME: 'bg-cs-add-static-theme',
  ADD_DYNAMIC_THEME: 'bg-cs-add-dynamic-theme',
  ADD_SVG_FILTER: 'bg-cs-add-svg-filter',
  CLEAN_UP: 'bg-cs-clean-up',
  FETCH_RESPONSE: 'bg-cs-fetch-response',
  UNSUPPORTED_SENDER: 'bg-cs-unsupported-sender',
} as const;

export const MessageTypeCStoBG = {
  DOCUMENT_CONNECT: 'cs-bg-document-connect',
  DOCUMENT_RESUME: 'cs-bg-document-resume',
  DOCUMENT_FORGET: 'cs-bg-document-forget',
  DOCUMENT_FREEZE: 'cs-bg-document-freeze',
  COLOR_SCHEME_CHANGE: 'cs-bg-color-scheme-change',
  DARK_THEME_DETECTED: 'cs-bg-dark-theme-detected',
  LOAD_THEMING: 'cs-bg-load-theming',
  KEEP_THEME: 'cs-bg-keep-theme',
  FETCH: 'cs-bg-fetch',
} as const;

export const MessageTypeUItoCS = {
  EXPORT_CSS: 'ui-cs-export-css',
} as const;

export const MessageTypeCStoUI = {
  EXPORT_CSS_RESPONSE: 'cs-ui-export-css-response',
} as const;

/** Whether the system prefers a dark colour scheme, as the sending context sees it. */
export interface ColorSchemeReportData {
  isDark: boolean;
}

export interface FetchRequestData {
  url: string;
  responseType: 'data-url' | 'text';
  mimeType?: string;
  origin: string;
}

export interface LoadConfigOptions {
  /** Read the copies in the package instead of the remote ones. */
  local: boolean;
}

export interface DevFixesRequestData {
  type: DevToolsConfigType;
  text: string;
}

interface ThemeMessageData {
  theme: ThemeRecord;
  detectDarkTheme: boolean;
  /** None when detection is off or no hint matches. */
  detectorHints: DetectorHintRecord[] | null;
}

export interface FilterThemeMessageData extends ThemeMessageData {
  css: string;
}

export interface DynamicThemeMessageData extends ThemeMessageData {
  /** The common block first. */
  fixes: DynamicThemeFixRecord[] | null;
  isIFrame: boolean;
  /** What the site's last page has left. */
  keptTheme?: KeptTheme;
}

/** The themed rules of a linked sheet. */
export interface KeptSheet {
  css: string;
  /** Of the sheet itself. */
  ruleCount: number | undefined;
}

/** What the dynamic theme has found out on one page of a site and can use on the next. */
export interface KeptTheme {
  /** Stands for the settings and fixes that it belongs to. */
  key: string;
  sheets: ReadonlyMap<string, KeptSheet>;
  /** The theme's own rules that they count on. */
  surroundings: string;
  variableUses: ReadonlyMap<string, VariableUse>;
}

/** What the site uses a custom property for. */
export interface VariableUse {
  /** Flags, as the dynamic theme sets them. */
  types: number;
  channelFunction?: string;
}

export type MessageUItoBG =
  | { type: typeof MessageTypeUItoBG.GET_DATA }
  | { type: typeof MessageTypeUItoBG.GET_DEVTOOLS_DATA }
  | { type: typeof MessageTypeUItoBG.SUBSCRIBE_TO_CHANGES }
  | { type: typeof MessageTypeUItoBG.UNSUBSCRIBE_FROM_CHANGES }
  | { type: typeof MessageTypeUItoBG.CHANGE_SETTINGS; data: SettingsChange }
  | { type: typeof MessageTypeUItoBG.SET_THEME; data: ThemeChange }
  | { type: typeof MessageTypeUItoBG.TOGGLE_ACTIVE_TAB; data: Record<string, never> }
  | { type: typeof MessageTypeUItoBG.MARK_NEWS_AS_READ; data: string[] }
  | { type: typeof MessageTypeUItoBG.MARK_NEWS_AS_DISPLAYED; data: string[] }
  | { type: typeof MessageTypeUItoBG.LOAD_CONFIG; data: LoadConfigOptions }
  | { type: typeof MessageTypeUItoBG.APPLY_DEV_FIXES; data: DevFixesRequestData }
  | { type: typeof MessageTypeUItoBG.RESET_DEV_FIXES; data: Pick<DevFixesRequestData, 'type'> }
  | { type: typeof MessageTypeUItoBG.HIDE_HIGHLIGHTS; data: string[] }
  | { type: typeof MessageTypeUItoBG.COLOR_SCHEME_CHANGE; data: ColorSchemeReportData };

export interface MessageBGtoUI {
  type: typeof MessageTypeBGtoUI.CHANGES;
  data: UIDataRecord;
}

export type ThemeMessage =
  | { type: typeof MessageTypeBGtoCS.ADD_CSS_FILTER; data: FilterThemeMessageData }
  | { type: typeof MessageTypeBGtoCS.ADD_STATIC_THEME; data: FilterThemeMessageData }
  | { type: typeof MessageTypeBGtoCS.ADD_DYNAMIC_THEME; data: DynamicThemeMessageData };

/** What the background chose for a frame; the registry adds the frame's script identifier. */
export type TabMessage = ThemeMessage | { type: typeof MessageTypeBGtoCS.CLEAN_UP };

export type FetchResponseMessage = {
  type: typeof MessageTypeBGtoCS.FETCH_RESPONSE;
  id: string;
} & ({ data: string; error?: undefined } | { data?: undefined; error: string });

export type MessageBGtoCS = (TabMessage & { scriptId: string }) | FetchResponseMessage;

export type MessageCStoBG =
  | {
      type: typeof MessageTypeCStoBG.DOCUMENT_CONNECT | typeof MessageTypeCStoBG.DOCUMENT_RESUME;
      scriptId: string;
      data: ColorSchemeReportData;
    }
  | { type: typeof MessageTypeCStoBG.DOCUMENT_FORGET; scriptId: string }
  | { type: typeof MessageTypeCStoBG.DOCUMENT_FREEZE }
  | { type: typeof MessageTypeCStoBG.COLOR_SCHEME_CHANGE; data: ColorSchemeReportData }
  | { type: typeof MessageTypeCStoBG.DARK_THEME_DETECTED }
  | { type: typeof MessageTypeCStoBG.LOAD_THEMING }
  | { type: typeof MessageTypeCStoBG.KEEP_THEME; data: KeptTheme }
  | { type: typeof MessageTypeCStoBG.FETCH; id: string; data: FetchRequestData };

export interface MessageUItoCS {
  type: typeof MessageTypeUItoCS.EXPORT_CSS;
}

export interface MessageCStoUI {
  type: typeof MessageTypeCStoUI.EXPORT_CSS_RESPONSE;
  data: string;
}

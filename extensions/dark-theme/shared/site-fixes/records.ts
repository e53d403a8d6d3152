/** One block of a site-fix file. Fields of commands that the block does not give are absent. */
export interface SiteFixRecord {
  /** The site patterns of the block; the block whose first pattern is "*" applies to every site. */
  url: string[];
}

export interface DynamicThemeFixRecord extends SiteFixRecord {
  invert?: string[];
  css?: string;
  ignoreInlineStyle?: string[];
  ignoreImageAnalysis?: string[];
  ignoreCSSUrl?: string[];
  disableStyleSheetsProxy?: boolean;
  disableCustomElementRegistryProxy?: boolean;
}

export interface InversionFixRecord extends SiteFixRecord {
  invert?: string[];
  noinvert?: string[];
  removebg?: string[];
  css?: string;
}

export type StaticThemeSelectorList =
  | 'neutralBg'
  | 'neutralBgActive'
  | 'neutralText'
  | 'neutralTextActive'
  | 'neutralBorder'
  | 'redBg'
  | 'redBgActive'
  | 'redText'
  | 'redTextActive'
  | 'redBorder'
  | 'greenBg'
  | 'greenBgActive'
  | 'greenText'
  | 'greenTextActive'
  | 'greenBorder'
  | 'blueBg'
  | 'blueBgActive'
  | 'blueText'
  | 'blueTextActive'
  | 'blueBorder'
  | 'fadeBg'
  | 'fadeText'
  | 'transparentBg'
  | 'noImage'
  | 'invert';

export interface StaticThemeRecord
  extends SiteFixRecord, Partial<Record<StaticThemeSelectorList, string[]>> {
  noCommon?: boolean;
}

export interface DetectorHintRecord extends SiteFixRecord {
  /** Selector of the element that the detector watches. */
  target?: string;
  /** The page shows a dark theme when the target matches any of these. */
  match?: string[];
  noDarkTheme?: boolean;
  systemTheme?: boolean;
  /** Present, even when empty, on hints that hold in frames too. */
  iframe?: string[];
}

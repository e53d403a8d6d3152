import { MessageTypeBGtoCS } from '../shared/messages.ts';
import type { TabMessage } from '../shared/messages.ts';
import { canInjectScript, isPDF, isURLEnabled } from '../shared/page-eligibility.ts';
import { ThemeEngine } from '../shared/settings.ts';
import type { SettingsRecord, ThemeRecord } from '../shared/settings.ts';
import { getDetectorHintsFor, getDynamicThemeFixesFor } from '../shared/site-fixes/lookup.ts';
import {
  createCSSFilterStyleSheet,
  createSVGFilterStylesheet,
} from '../shared/style-sheets/filter.ts';
import { createStaticStylesheet } from '../shared/style-sheets/static.ts';
import type { ActiveTabInfoRecord } from '../shared/ui-data.ts';
import { isURLInList } from '../shared/url-patterns.ts';
import { Automation } from './automation.ts';
import { ConfigManager } from './config-manager.ts';
import { UserStorage } from './user-storage.ts';

/**
 * Says what a frame has to do. Whether there is a theme, and which, goes by the address of the tab;
 * the fixes for single sites go by that of the frame's own document.
 */
export function getTabMessage(
  tabURL: string,
  frameURL: string,
  isTopFrame: boolean,
  topFrameHasDarkTheme = false,
): TabMessage {
  const { settings } = UserStorage;
  const tabFacts = { ...getTabInfo(tabURL), isDarkThemeDetected: topFrameHasDarkTheme || null };
  const isThemed = Automation.isExtensionSwitchedOn() && isURLEnabled(tabURL, settings, tabFacts);
  if (!isThemed) return { type: MessageTypeBGtoCS.CLEAN_UP };

  const theme = forceScheme(chooseTheme(settings, tabURL), Automation.getForcedScheme());
  const data = { theme, ...getDetection(settings, tabURL, frameURL, isTopFrame) };
  switch (theme.engine) {
    case ThemeEngine.cssFilter:
    case ThemeEngine.svgFilter:
      return {
        type: MessageTypeBGtoCS.ADD_CSS_FILTER,
        data: { ...data, css: createFilterSheet(theme, frameURL, isTopFrame) },
      };
    case ThemeEngine.staticTheme:
      return {
        type: MessageTypeBGtoCS.ADD_STATIC_THEME,
        data: { ...data, css: createStaticSheet(theme, frameURL, isTopFrame) },
      };
    case ThemeEngine.dynamicTheme:
      return {
        type: MessageTypeBGtoCS.ADD_DYNAMIC_THEME,
        data: {
          ...data,
          fixes: getDynamicThemeFixesFor(
            frameURL,
            ConfigManager.DYNAMIC_THEME_FIXES_RAW,
            ConfigManager.DYNAMIC_THEME_FIXES_INDEX,
            settings.enableForPDF,
          ),
          isIFrame: !isTopFrame,
        },
      };
  }
  // Pages of the extension send themes that nobody has checked.
  throw new Error(`Unknown engine ${String(theme.engine)}`);
}

/** What is known of an address without a look at its page. */
export function getTabInfo(
  tabURL: string,
): Pick<ActiveTabInfoRecord, 'isInDarkList' | 'isProtected'> {
  return {
    isInDarkList: ConfigManager.isURLInDarkList(tabURL),
    isProtected: !canInjectScript(tabURL),
  };
}

/** The first of the site's own themes, else the first preset that names the site, else the global one. */
export function chooseTheme(
  { customThemes, presets, theme }: Pick<SettingsRecord, 'customThemes' | 'presets' | 'theme'>,
  tabURL: string,
): ThemeRecord {
  const siteTheme =
    customThemes.find(({ url }) => isURLInList(tabURL, url)) ??
    presets.find(({ urls }) => isURLInList(tabURL, urls));
  return siteTheme?.theme ?? theme;
}

/** The theme as it is while the automation keeps all themes dark, or light. */
export function forceScheme(theme: ThemeRecord, scheme: 'dark' | 'light' | null): ThemeRecord {
  return scheme ? { ...theme, mode: scheme === 'dark' ? 1 : 0 } : theme;
}

/** Whether the frame has to look for a dark theme of the page's own, and what helps it there. */
function getDetection(
  settings: SettingsRecord,
  tabURL: string,
  frameURL: string,
  isTopFrame: boolean,
) {
  if (!settings.detectDarkTheme) return { detectDarkTheme: false, detectorHints: null };
  const detectorHints = getDetectorHintsFor(
    frameURL,
    ConfigManager.DETECTOR_HINTS_RAW,
    ConfigManager.DETECTOR_HINTS_INDEX,
  );
  const isWanted = isTopFrame || Boolean(detectorHints?.some(({ iframe }) => iframe));
  const detectDarkTheme = isWanted && !isURLInList(tabURL, settings.enabledFor) && !isPDF(tabURL);
  return { detectDarkTheme, detectorHints };
}

function createFilterSheet(theme: ThemeRecord, frameURL: string, isTopFrame: boolean): string {
  const create =
    theme.engine === ThemeEngine.svgFilter ? createSVGFilterStylesheet : createCSSFilterStyleSheet;
  return create(
    theme,
    frameURL,
    isTopFrame,
    ConfigManager.INVERSION_FIXES_RAW,
    ConfigManager.INVERSION_FIXES_INDEX,
  );
}

/** The user's own style sheet, if there is one. */
function createStaticSheet(theme: ThemeRecord, frameURL: string, isTopFrame: boolean): string {
  if (theme.stylesheet.trim()) return theme.stylesheet;
  return createStaticStylesheet(
    theme,
    frameURL,
    isTopFrame,
    ConfigManager.STATIC_THEMES_RAW,
    ConfigManager.STATIC_THEMES_INDEX,
  );
}

/*
 * Assembles the records that the popup-like pages and the developer page display, reading them
 * afresh from their holders at each call. Nothing is kept here, so a caller that wants newer data
 * has to collect again.
 */
import type {
  ActiveTabInfoRecord,
  DevToolsDataRecord,
  ShortcutsRecord,
  UIDataRecord,
} from '../shared/ui-data.ts';
import { isTooSlow } from '../shared/url-patterns.ts';
import { getActiveTab } from './active-tab.ts';
import { Automation } from './automation.ts';
import { getCommands } from './browser-commands.ts';
import { ConfigManager } from './config-manager.ts';
import { DevTools } from './dev-tools.ts';
import { Newsmaker } from './newsmaker.ts';
import { TabManager } from './tab-manager.ts';
import { getTabInfo } from './theme-messages.ts';
import { UIHighlights } from './ui-highlights.ts';
import { UserStorage } from './user-storage.ts';

/** Gathers what the extension's pages show. */
export async function collectData(): Promise<UIDataRecord> {
  // These wait side by side, and if one rejects, the whole record fails.
  const [shortcuts, activeTab, isAllowedFileSchemeAccess, uiHighlights] = await Promise.all([
    getShortcuts(),
    getActiveTabInfo(),
    browser.extension.isAllowedFileSchemeAccess(),
    UIHighlights.getHighlightsToShow(),
  ]);
  // Read after the wait, with no further one below, so the settings, the switch state and the
  // forced scheme belong to the same moment.
  const { settings } = UserStorage;
  return {
    isEnabled: Automation.isExtensionSwitchedOn(),
    isReady: true,
    isAllowedFileSchemeAccess,
    settings,
    slowSites: [...settings.enabledFor, ...settings.disabledFor].filter(isTooSlow),
    news: Newsmaker.getLatest(),
    shortcuts,
    colorScheme: ConfigManager.COLOR_SCHEMES_RAW,
    forcedScheme: Automation.getForcedScheme(),
    activeTab,
    uiHighlights,
  };
}

/**
 * Not a mere read: for a text that the developer hasn't saved, DevTools may start loading the data
 * files, and reports a change if that brings other texts. The inversion fixes go under the name
 * "filter".
 */
export async function collectDevToolsData(): Promise<DevToolsDataRecord> {
  const [detector, dynamic, filter, staticThemes] = await Promise.all([
    DevTools.getDetectorHintsText(),
    DevTools.getDynamicThemeFixesText(),
    DevTools.getInversionFixesText(),
    DevTools.getStaticThemesText(),
  ]);
  return { detector, dynamic, filter, static: staticThemes };
}

/**
 * Without an active tab the id is null, and the other fields are still filled from what TabManager
 * answers for null. A null isDarkThemeDetected means that detection is switched off, not that the
 * page is light.
 */
export async function getActiveTabInfo(): Promise<ActiveTabInfoRecord> {
  const tab = await getActiveTab();
  const url = TabManager.getTabURL(tab);
  const { detectDarkTheme } = UserStorage.settings;
  return {
    id: tab?.id ?? null,
    documentId: TabManager.getTabDocumentId(tab),
    url,
    ...getTabInfo(url),
    isInjected: TabManager.canAccessTab(tab),
    isDarkThemeDetected: detectDarkTheme ? TabManager.isTabDarkThemeDetected(tab) : null,
  };
}

/**
 * A command without keys stays in the record with an empty text. Where there is no commands
 * service the record is empty.
 */
async function getShortcuts(): Promise<ShortcutsRecord> {
  const commands = await getCommands();
  return Object.fromEntries(commands.map(({ name, shortcut }) => [name, shortcut ?? '']));
}

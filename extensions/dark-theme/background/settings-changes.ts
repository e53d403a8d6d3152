import type { SettingsChange, SettingsRecord, ThemeChange } from '../shared/settings.ts';
import { Automation } from './automation.ts';
import { ContextMenus } from './context-menus.ts';
import { getActiveTabInfo } from './data-records.ts';
import { IconManager } from './icon-manager.ts';
import { Messenger } from './messenger.ts';
import { Newsmaker } from './newsmaker.ts';
import { getSiteToggle } from './site-toggle.ts';
import { TabManager } from './tab-manager.ts';
import { forceScheme } from './theme-messages.ts';
import { registerThemingScripts } from './theming-scripts.ts';
import { UserStorage } from './user-storage.ts';
import { resetWindowTheme, setWindowTheme } from './window-theme.ts';

/** Merges the change and does at once all that follows from it. */
export async function changeSettings(
  change: SettingsChange,
  onlyActiveSite = false,
): Promise<void> {
  const previous = UserStorage.settings;
  UserStorage.set(change);
  const { settings } = UserStorage;
  const hasChanged = (key: keyof SettingsRecord) => settings[key] !== previous[key];

  if (concernsAutomation(previous, settings)) {
    Automation.updateAutoState();
    onAppToggle();
  }
  const savingSyncChoice = hasChanged('syncSettings') ? UserStorage.saveSyncSetting() : null;
  const isWindowThemed = settings.changeBrowserTheme;
  if (hasChanged('changeBrowserTheme') || (isWindowThemed && hasChanged('theme'))) {
    updateWindowTheme();
  }
  if (hasChanged('fetchNews')) {
    if (settings.fetchNews) Newsmaker.subscribe();
    else Newsmaker.unSubscribe();
  }
  if (hasChanged('enableContextMenus')) {
    void (settings.enableContextMenus
      ? ContextMenus.registerContextMenus()
      : ContextMenus.removeContextMenus());
  }
  onSettingsChanged(onlyActiveSite);
  await savingSyncChoice;
}

/** Changes the global theme in part. */
export function setTheme(change: ThemeChange): void {
  UserStorage.set({ theme: { ...UserStorage.settings.theme, ...change } });
  if (UserStorage.settings.changeBrowserTheme) updateWindowTheme();
  onSettingsChanged();
}

/** Turns the extension on or off for the site that the active tab shows. */
export async function toggleActiveTab(): Promise<void> {
  const site = await getActiveTabInfo();
  // Only now, as the lists may have changed during the look at the tab.
  const { settings } = UserStorage;
  // The browser's own pages, which shortcuts reach too, would only fill the lists.
  const canHaveTheme = settings.enableForProtectedPages || !site.isProtected || site.isInjected;
  if (canHaveTheme) await changeSettings(getSiteToggle(settings, site), true);
}

/** Brings a change to all frames and pages, and into the storage. */
export function onSettingsChanged(onlyActiveSite = false): void {
  Automation.rememberSwitchState();
  void registerThemingScripts();
  void TabManager.sendMessage(onlyActiveSite);
  UserStorage.saveSettings();
  void Messenger.reportChanges();
}

/** Tells everyone that the automation has switched the extension or the scheme of its themes. */
export function onSwitch(): void {
  onAppToggle();
  void registerThemingScripts();
  void TabManager.sendMessage();
  void Messenger.reportChanges();
}

/** Shows in the browser's window whether the extension is switched on. */
export function onAppToggle(): void {
  IconManager.setIcon({ isActive: Automation.isExtensionSwitchedOn() });
  if (UserStorage.settings.changeBrowserTheme) updateWindowTheme();
}

/** The window is dark when pages are; for a light scheme the browser's own colours do. */
function updateWindowTheme(): void {
  const { changeBrowserTheme, theme } = UserStorage.settings;
  const forcedScheme = Automation.getForcedScheme();
  const isWanted = changeBrowserTheme && Automation.isExtensionSwitchedOn();
  if (isWanted && forcedScheme !== 'light') setWindowTheme(forceScheme(theme, forcedScheme));
  else resetWindowTheme();
}

function concernsAutomation(previous: SettingsRecord, settings: SettingsRecord): boolean {
  const getFacts = ({ enabled, automation, time, location }: SettingsRecord) => [
    enabled,
    automation.enabled,
    automation.mode,
    automation.behavior,
    time.activation,
    time.deactivation,
    location.latitude,
    location.longitude,
  ];
  const previousFacts = getFacts(previous);
  return getFacts(settings).some((fact, index) => fact !== previousFacts[index]);
}

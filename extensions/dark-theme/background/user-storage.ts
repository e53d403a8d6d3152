import { debounce } from '../shared/debounce.ts';
import { validateSettings } from '../shared/settings-validation.ts';
import { DEFAULT_SETTINGS } from '../shared/settings.ts';
import type { SettingsChange, SettingsRecord } from '../shared/settings.ts';
import { getDuration } from '../shared/time-windows.ts';
import {
  readLocalStorage,
  readSyncStorage,
  removeLocalStorage,
  removeSyncStorage,
  writeLocalStorage,
  writeSyncStorage,
} from './extension-storage.ts';
import { PromiseBarrier } from './promise-barrier.ts';
import {
  fillDefaults,
  migrateAutomationSettings,
  migrateBuiltInSVGFilterToCSSFilter,
  migrateSiteListsV2,
  olderSiteListKeys,
  SITE_LISTS_VERSION,
} from './settings-migrations.ts';

const SAVE_TIMEOUT = getDuration({ seconds: 1 });

const storedDefaults = { ...DEFAULT_SETTINGS, automationBehaviour: undefined };

/** The one live settings record: loaded once, changed through `set`, saved where the user chose. */
export class UserStorage {
  static #settings: SettingsRecord | null = null;
  static #loading: Promise<SettingsRecord> | null = null;
  /** Present while a save writes. */
  static #saveBarrier: PromiseBarrier | null = null;

  /** Only to be read, and only after `loadSettings` has completed. */
  static get settings(): SettingsRecord {
    if (!UserStorage.#settings) throw new Error('The settings are not loaded yet');
    return UserStorage.#settings;
  }

  static async loadSettings(): Promise<void> {
    UserStorage.#loading ??= loadSettingsFromStorage();
    const settings = await UserStorage.#loading;
    UserStorage.#settings ??= settings;
  }

  /** Each given top-level value replaces the live one. The caller asks for the save. */
  static set(change: SettingsChange): void {
    if (!UserStorage.#settings) return;
    const settings = { ...UserStorage.#settings, ...change };
    if (change.enabledFor) settings.enabledFor = cleanSiteList(change.enabledFor);
    if (change.disabledFor) settings.disabledFor = cleanSiteList(change.disabledFor);
    UserStorage.#settings = settings;
  }

  /** Schedules a save, which writes the record as it is then. */
  static saveSettings(): void {
    if (UserStorage.#settings) UserStorage.#saveSoon();
  }

  static readonly #saveSoon = debounce(SAVE_TIMEOUT, () => {
    void UserStorage.#saveSettingsIntoStorage();
  });

  static async #saveSettingsIntoStorage(): Promise<void> {
    while (UserStorage.#saveBarrier) await UserStorage.#saveBarrier.entry();
    const barrier = new PromiseBarrier();
    UserStorage.#saveBarrier = barrier;
    await UserStorage.#write(UserStorage.settings);
    UserStorage.#saveBarrier = null;
    await barrier.resolve();
  }

  static async #write(settings: SettingsRecord): Promise<void> {
    if (settings.syncSettings) {
      try {
        await writeSyncStorage(settings);
        return;
      } catch (error) {
        console.warn('Settings could not be synchronized, they are stored locally now.', error);
        UserStorage.set({ syncSettings: false });
        await UserStorage.saveSyncSetting(false);
      }
    }
    await writeLocalStorage({ ...settings, syncSettings: false });
  }

  /** Both areas hold the choice between them. */
  static async saveSyncSetting(syncSettings: boolean): Promise<void> {
    await writeLocalStorage({ syncSettings });
    try {
      await writeSyncStorage({ syncSettings });
    } catch (error) {
      console.warn('Settings synchronization was disabled.', error);
      UserStorage.set({ syncSettings: false });
    }
  }
}

async function loadSettingsFromStorage(): Promise<SettingsRecord> {
  let stored = await readLocalStorage(storedDefaults);
  if (hasOlderSiteLists(stored) && hasOlderSiteLists(await readSyncStorage({ schemeVersion: 0 }))) {
    await migrateStoredSiteLists();
    stored = await readLocalStorage(storedDefaults);
  }
  const localSettings = repairSettings(stored);
  if (!localSettings.syncSettings) return localSettings;
  const synced = await readSyncStorage(storedDefaults);
  if (synced) return repairSettings(synced);
  void UserStorage.saveSyncSetting(false);
  return { ...localSettings, syncSettings: false };
}

/** An area that can't be read says nothing against it. */
function hasOlderSiteLists(stored: { schemeVersion: unknown } | null): boolean {
  return !stored || Number(stored.schemeVersion) < SITE_LISTS_VERSION;
}

async function migrateStoredSiteLists(): Promise<void> {
  const older = Object.fromEntries(olderSiteListKeys.map((key) => [key, undefined]));
  const isStored = await writeLocalStorage(migrateSiteListsV2(await readLocalStorage(older)));
  if (isStored) await removeLocalStorage(olderSiteListKeys);

  const synced = await readSyncStorage(older);
  if (!synced) return;
  try {
    await writeSyncStorage(migrateSiteListsV2(synced));
    await removeSyncStorage(olderSiteListKeys);
  } catch (error) {
    console.warn('Synchronized site lists keep their older form.', error);
  }
}

function repairSettings(stored: Record<string, unknown>): SettingsRecord {
  const known = Object.keys(storedDefaults).map((key) => [key, stored[key]]);
  const { settings } = validateSettings(migrateAutomationSettings(Object.fromEntries(known)));
  return fillDefaults(migrateBuiltInSVGFilterToCSSFilter({ ...DEFAULT_SETTINGS, ...settings }));
}

/**
 * Drops what no site could be matched with: "/" is neither a pattern nor an expression. The list may
 * come as a record of its positions.
 */
function cleanSiteList(list: object): string[] {
  return Object.entries(list)
    .filter(([position]) => /^\d+$/.test(position))
    .map(([, entry]) => entry)
    .filter((entry) => typeof entry === 'string' && entry !== '/');
}

import { debounce } from '../shared/debounce.ts';
import { fillDefaults } from '../shared/settings-completion.ts';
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
import { Messenger } from './messenger.ts';
import {
  migrateAutomationSettings,
  migrateBuiltInSVGFilterToCSSFilter,
  migrateSiteListsV2,
  olderSiteListKeys,
  SITE_LISTS_VERSION,
} from './settings-migrations.ts';
import { createTurns } from './turns.ts';

const SAVE_TIMEOUT = getDuration({ seconds: 1 });

/** A copy of the synchronised settings in the local area, for when the other one is damaged. */
const SYNCED_SETTINGS_KEY = 'syncedSettings';

const storedDefaults = { ...DEFAULT_SETTINGS, automationBehaviour: undefined };

/** The one live settings record: loaded once, changed through `set`, saved where the user chose. */
export class UserStorage {
  static #settings: SettingsRecord | null = null;
  static #loading: Promise<SettingsRecord> | null = null;
  /**
   * What this device last read from the synchronised area or wrote there; null when the next start
   * will take the record from the local one.
   */
  static #synced: SettingsRecord | null = null;
  static readonly #takeTurn = createTurns();

  /** Only to be read, and only after `loadSettings` has completed. */
  static get settings(): SettingsRecord {
    if (!UserStorage.#settings) throw new Error('The settings are not loaded yet');
    return UserStorage.#settings;
  }

  static async loadSettings(): Promise<void> {
    UserStorage.#loading ??= loadSettingsFromStorage();
    const settings = await UserStorage.#loading;
    if (UserStorage.#settings) return;
    UserStorage.#settings = settings;
    if (settings.syncSettings) UserStorage.#synced = settings;
  }

  /** Each given top-level value replaces the live one. The caller asks for the save. */
  static set(change: SettingsChange): void {
    if (!UserStorage.#settings) return;
    const settings = { ...UserStorage.#settings, ...pickFields(DEFAULT_SETTINGS, change) };
    if (change.enabledFor) settings.enabledFor = cleanSiteList(change.enabledFor);
    if (change.disabledFor) settings.disabledFor = cleanSiteList(change.disabledFor);
    UserStorage.#settings = settings;
  }

  /** Schedules a save, which writes the record as it is then. */
  static saveSettings(): void {
    if (UserStorage.#settings) UserStorage.#saveSoon();
  }

  static readonly #saveSoon = debounce(SAVE_TIMEOUT, () => {
    void UserStorage.#takeTurn(() => UserStorage.#save());
  });

  /** Moves the record at once to the area that the user has just chosen. */
  static saveSyncSetting(): Promise<void> {
    return UserStorage.#takeTurn(() => UserStorage.#save());
  }

  static async #save(): Promise<void> {
    const { settings } = UserStorage;
    if (!settings.syncSettings) {
      await UserStorage.#saveLocally(settings);
      return;
    }
    try {
      await writeSyncStorage(UserStorage.#getUnsynced(settings));
    } catch (error) {
      const isStored = await UserStorage.#saveLocally({ ...settings, syncSettings: false });
      // On a full disk neither area takes them. The next change tries again.
      if (!isStored && UserStorage.#synced) return;
      console.warn('Settings could not be synchronized, they are stored locally now.', error);
      UserStorage.set({ syncSettings: false });
      void Messenger.reportChanges();
      return;
    }
    const isNewArea = !UserStorage.#synced;
    const isStored = await writeLocalStorage({
      // The next start looks where this says, so the record has to be there first.
      ...(isNewArea && { syncSettings: true }),
      [SYNCED_SETTINGS_KEY]: settings,
    });
    if (isStored || !isNewArea) UserStorage.#synced = settings;
  }

  /** Leaves out what is as this device knows it: another one may have changed it meanwhile. */
  static #getUnsynced(settings: SettingsRecord): SettingsChange {
    const known: object = UserStorage.#synced ?? {};
    return Object.fromEntries(
      Object.entries(settings).filter(([field, value]) => Reflect.get(known, field) !== value),
    );
  }

  static async #saveLocally(settings: SettingsRecord): Promise<boolean> {
    const isStored = await writeLocalStorage(settings);
    if (isStored && UserStorage.#synced) {
      UserStorage.#synced = null;
      await endSynchronization();
    }
    return isStored;
  }
}

/** Tells the other devices, which then keep their settings to themselves too. */
async function endSynchronization(): Promise<void> {
  try {
    await writeSyncStorage({ syncSettings: false });
  } catch (error) {
    console.warn('The synchronized settings keep the older choice of their place.', error);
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
  const synced = await readSyncStorage({});
  if (synced && hasSettings(synced)) return repairSettings(synced);

  const lastSynced = await readLastSyncedSettings();
  if (synced) {
    // Even the first start writes there, so the browser has put a new area in a damaged one's place.
    if (lastSynced) void writeSyncStorage(lastSynced).catch(console.warn);
    return lastSynced ?? repairSettings({});
  }
  const kept = { ...lastSynced, syncSettings: false };
  void writeLocalStorage(kept).then(endSynchronization);
  return { ...localSettings, ...kept };
}

async function readLastSyncedSettings(): Promise<SettingsRecord | null> {
  const { [SYNCED_SETTINGS_KEY]: stored } = await readLocalStorage({ [SYNCED_SETTINGS_KEY]: null });
  return stored ? repairSettings(stored) : null;
}

function hasSettings(stored: object): boolean {
  return Object.keys(pickFields(DEFAULT_SETTINGS, stored)).length > 0;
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

function repairSettings(stored: object): SettingsRecord {
  const known = pickFields(storedDefaults, stored);
  const { settings } = validateSettings(migrateAutomationSettings(known));
  const complete = { ...DEFAULT_SETTINGS, ...fillDefaults(settings) };
  const { customThemes } = complete.customThemes.length > 0 ? complete : DEFAULT_SETTINGS;
  return migrateBuiltInSVGFilterToCSSFilter({ ...complete, customThemes });
}

/** Stored items of other services and the fields that a file invents are no settings. */
function pickFields(defaults: object, record: object): Record<string, unknown> {
  return Object.fromEntries(
    Object.entries(record).filter(([field]) => Object.hasOwn(defaults, field)),
  );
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

/*
 * Checks how settings are loaded, repaired and saved across the two storage areas, local and
 * synchronised. A restart is played by opening another extension page and loading the storage
 * module there: its memory is new, while the stored items remain. Tests therefore change settings
 * in one page and read them in the next. The areas are shared by the tests, so they are emptied
 * before each one.
 */
import type { Page } from 'puppeteer-core';
import { beforeEach, expect, test } from 'vitest';
import type { SettingsRecord } from '../../extensions/dark-theme/shared/settings.ts';
import { evaluateInBackground, loadModule, openExtensionPage } from '../harness/index.ts';

declare const module: typeof import('../../extensions/dark-theme/background/user-storage.ts');

type Items = Record<string, unknown>;

/** A background that has just started, but for what it does with pages. */
async function startStorage(): Promise<Page> {
  const page = await openExtensionPage('noctilumen', '/blank-test-page.html');
  await loadModule(page, 'extensions/dark-theme/background/user-storage.ts');
  await page.evaluate(() => module.UserStorage.loadSettings());
  return page;
}

const getSettings = (page: Page): Promise<SettingsRecord> =>
  page.evaluate(() => module.UserStorage.settings);

/**
 * Starts the save but does not wait for it. A test that goes on to read the storage has to poll,
 * or await `saveSyncSetting`.
 */
const change = (page: Page, settings: Items): Promise<void> =>
  page.evaluate((values) => {
    module.UserStorage.set(values);
    module.UserStorage.saveSettings();
  }, settings);

/**
 * Returns once the local area holds a copy of the new settings under `syncedSettings`, so a
 * restart after it finds that copy.
 */
async function changeAndSync(page: Page, settings: Items): Promise<void> {
  await change(page, settings);
  const getCopy = async () => (await readArea('local')).syncedSettings;
  await expect.poll(getCopy).toMatchObject(settings);
}

/**
 * Writes from the extension's real background, past the `UserStorage` of the page under test,
 * which still holds its older values in memory.
 */
const writeAsOtherDevice = (items: Items): Promise<void> =>
  evaluateInBackground('noctilumen', (values) => browser.storage.sync.set(values), items);

/**
 * `get(null)` gives the whole content of the area, so tests can also check that a key is absent.
 */
const readArea = (area: 'local' | 'sync'): Promise<Items> =>
  evaluateInBackground('noctilumen', (name) => browser.storage[name].get(null), area);

/** Replaces all that both areas hold. */
async function store({ local = {}, sync = {} }: { local?: Items; sync?: Items }): Promise<void> {
  const areas = { local, sync };
  await evaluateInBackground(
    'noctilumen',
    async (items) => {
      for (const area of ['local', 'sync'] as const) {
        // `set` merges into what is there, so without clearing first the keys of an earlier test
        // would stay.
        await browser.storage[area].clear();
        await browser.storage[area].set(items[area]);
      }
    },
    areas,
  );
}

beforeEach(() => store({}));

test.each([true, false])('400 disabled sites survive a restart, synchronised: %s', async (sync) => {
  // About 11,500 characters in all, more than the 8,192 bytes that the synchronised area allows
  // one item, so the list has to be split. The quotes need escaping in JSON and `ß` takes two
  // bytes, which makes the stored size larger than the number of characters.
  const disabledFor = Array.from({ length: 400 }, (_, i) => `"straße-${i}".example.com/path`);
  const page = await startStorage();
  await change(page, { syncSettings: sync, disabledFor });
  await page.evaluate(() => module.UserStorage.saveSyncSetting());

  const settings = await getSettings(await startStorage());
  expect(settings).toMatchObject({ syncSettings: sync, disabledFor });
});

test.each([
  { syncSettings: true, writes: 1 },
  { syncSettings: true, writes: 2 },
  { syncSettings: false, writes: 1 },
  { syncSettings: false, writes: 2 },
])(
  'nothing is lost when the background ends $writes writes after synchronisation $syncSettings',
  async ({ syncSettings, writes }) => {
    const disabledFor = ['a.com'];
    // The stored choice is the opposite of the wanted one, so that every case really switches.
    const record = { schemeVersion: 2, syncSettings: !syncSettings, disabledFor };
    const choice = { schemeVersion: 2, syncSettings: !syncSettings };
    // Moving to synchronisation starts with the whole record in the local area. Moving away starts
    // with the list in the synchronised area and no more than the choice kept locally.
    await store(syncSettings ? { local: record } : { local: choice, sync: record });
    const page = await startStorage();
    await page.evaluate(
      (wanted, lastWrite) =>
        new Promise<void>((end) => {
          let count = 0;
          for (const area of [browser.storage.local, browser.storage.sync]) {
            // The bound original is needed because `area.set` is about to be replaced.
            const write = area.set.bind(area);
            // Both areas share the counter. With `writes` at 1, the first write goes through; the
            // second never settles and ends the wait, as if the background had died at that point.
            // If there are no writes beyond the limit, the finished save ends the wait instead.
            area.set = (items) => (++count > lastWrite ? new Promise(() => end()) : write(items));
          }
          module.UserStorage.set({ syncSettings: wanted });
          void module.UserStorage.saveSyncSetting().then(end);
        }),
      syncSettings,
      writes,
    );
    // Which area wins is left open; only the list has to be there.
    expect(await getSettings(await startStorage())).toMatchObject({ disabledFor });
  },
);

test('a list that has become shorter makes room for another one', async () => {
  // Some 59,000 bytes as JSON. One such list fits into the 102,400 bytes of the synchronised area,
  // two do not, so the second save succeeds only if the pieces of the first list make room.
  const sites = Array.from({ length: 2500 }, (_, i) => `site-${i}.example.com`);
  const page = await startStorage();
  const save = async (lists: Items) => {
    await change(page, lists);
    await page.evaluate(() => module.UserStorage.saveSyncSetting());
  };
  await save({ disabledFor: sites });
  await save({ disabledFor: [], enabledFor: sites });
  const settings = await getSettings(await startStorage());
  expect(settings).toMatchObject({ syncSettings: true, disabledFor: [], enabledFor: sites });
  // The pieces of a split list have numbered keys; a leftover would go on using up the quota.
  expect(await readArea('sync')).not.toHaveProperty('disabledFor_0');
});

test('the first start gives the defaults', async () => {
  const settings = await getSettings(await startStorage());
  expect(settings).toMatchObject({ schemeVersion: 2, enabled: true, disabledFor: [] });
  expect(settings.customThemes).toHaveLength(4);
});

test('site lists of an older version are taken over', async () => {
  // `applyToListedOnly` decides where the old list goes: here to `enabledFor`, with the extension
  // off by default elsewhere.
  const older = { siteList: ['a.com'], applyToListedOnly: true, syncSettings: false };
  await store({ local: older });
  const settings = await getSettings(await startStorage());
  expect(settings).toMatchObject({ enabledByDefault: false, enabledFor: ['a.com'] });
  expect(await readArea('local')).not.toHaveProperty('siteList');
});

test('a reset to the defaults does not cost the site lists made after it', async () => {
  // The lists already have their present names and only the version is behind, so raising it to 2
  // must not put defaults in their place.
  const lists = { schemeVersion: 0, enabledByDefault: false, enabledFor: ['a.com'] };
  await store({ sync: lists });
  const settings = await getSettings(await startStorage());
  expect(settings).toMatchObject({ ...lists, schemeVersion: 2 });
});

test('damaged values are repaired one by one, incomplete ones completed', async () => {
  await store({
    local: {
      schemeVersion: 2,
      syncSettings: false,
      enabled: 'yes',
      disabledFor: ['a.com', 5],
      theme: { brightness: 80 },
      automation: { mode: 'time' },
      customThemes: [],
    },
  });
  const settings = await getSettings(await startStorage());
  // `yes` is no boolean and gives way to the default, the number 5 drops out of its list, and the
  // partial theme and automation keep their valid values while the rest is filled in.
  expect(settings).toMatchObject({
    enabled: true,
    disabledFor: ['a.com'],
    theme: { brightness: 80, engine: 'dynamicTheme' },
    automation: { enabled: false, mode: 'time', behavior: 'OnOff' },
  });
  expect(settings.customThemes).toHaveLength(4);
});

test('a split list without one of its pieces leaves the copy on this device', async () => {
  const settings = { disabledFor: ['a.com'], location: { latitude: 1, longitude: 2 } };
  await changeAndSync(await startStorage(), settings);
  // The head of the list announces two pieces, but only the first exists, and it breaks off in the
  // middle of the JSON.
  await writeAsOtherDevice({ enabledFor: { __meta_split_count: 2 }, enabledFor_0: '["b.com",' });
  expect(await getSettings(await startStorage())).toMatchObject({
    ...settings,
    syncSettings: false,
  });
  // Polled because the switch to local storage may be written after loading has finished.
  await expect.poll(() => readArea('local')).toHaveProperty('syncSettings', false);
});

test('a new synchronised area in place of a damaged one gets the settings back', async () => {
  await changeAndSync(await startStorage(), { disabledFor: ['a.com'] });
  // The local copy from the line before is now the only source of the list. Loading must take it
  // from there and also write it back.
  await evaluateInBackground('noctilumen', () => browser.storage.sync.clear());
  const settings = await getSettings(await startStorage());
  expect(settings).toMatchObject({ syncSettings: true, disabledFor: ['a.com'] });
  await expect.poll(() => readArea('sync')).toHaveProperty('disabledFor', ['a.com']);
});

test('a save keeps what another device has changed meanwhile', async () => {
  const page = await startStorage();
  // Comes after the page has loaded its settings, so the page still believes in an empty
  // `disabledFor` and `enabled: true`. A save of its whole record would undo this.
  await writeAsOtherDevice({ disabledFor: ['a.com'], enabled: false });
  await changeAndSync(page, { enabledFor: ['b.com'] });
  const settings = await getSettings(await startStorage());
  expect(settings).toMatchObject({ disabledFor: ['a.com'], enabled: false, enabledFor: ['b.com'] });
});

test('what the synchronised area refuses is stored on this device', async () => {
  // Larger than the whole synchronised area, so splitting does not help.
  const disabledFor = ['a'.repeat(150_000)];
  const page = await startStorage();
  await change(page, { disabledFor });
  await expect.poll(() => readArea('local')).toMatchObject({ disabledFor });
  const settings = await getSettings(await startStorage());
  expect(settings).toMatchObject({ syncSettings: false, disabledFor });
});

test('what a full disk refuses is stored with the next change', async () => {
  const page = await startStorage();
  await page.evaluate(() => {
    const restorations = [browser.storage.local, browser.storage.sync].map((area) => {
      const write = area.set.bind(area);
      area.set = () => Promise.reject(new Error('The disk is full'));
      return () => {
        area.set = write;
      };
    });
    // The logged error serves as the signal: it becomes the title, which the test can poll, and
    // the same call makes both areas writable again. Only writes before that moment fail.
    console.error = (...parts) => {
      document.title = parts.join(' ');
      restorations.forEach((restore) => restore());
    };
  });
  await change(page, { enabledFor: ['a.com'] });
  await expect.poll(() => page.title()).toContain('The disk is full');
  await changeAndSync(page, { disabledFor: ['b.com'] });
  // `enabledFor` was never set again, so it can be here only if the failed save left it marked for
  // the next one.
  expect(await readArea('sync')).toMatchObject({ enabledFor: ['a.com'], disabledFor: ['b.com'] });
});

test('a change made while a save writes is saved too', async () => {
  const page = await startStorage();
  await page.evaluate(async () => {
    const { UserStorage } = module;
    const { sync } = browser.storage;
    const write = sync.set.bind(sync);
    const writes: (() => void)[] = [];
    // Holds each write back until the test calls its entry in `writes`, which lets changes fall
    // between the start and the end of a save.
    sync.set = async (items) => {
      await new Promise<void>((resolve) => writes.push(resolve));
      await write(items);
    };
    const until = async (count: number) => {
      while (writes.length < count) await new Promise((resolve) => setTimeout(resolve, 10));
    };
    UserStorage.set({ enabledFor: ['first.com'] });
    UserStorage.saveSettings();
    await until(1);
    UserStorage.set({ enabledFor: ['second.com'] });
    UserStorage.saveSettings();
    // Gives the second save time to get under way while the first write is still held.
    await new Promise((resolve) => setTimeout(resolve, 1200));
    // No save is requested for this value. It must be picked up by the one already asked for,
    // which starts writing only after the first write is released.
    UserStorage.set({ enabledFor: ['third.com'] });
    writes[0]!();
    await until(2);
    writes[1]!();
  });
  await expect.poll(() => readArea('sync')).toHaveProperty('enabledFor', ['third.com']);
});

test('entries that name no site are dropped from a changed list', async () => {
  const page = await startStorage();
  await change(page, {
    enabledFor: [5, 'a.com', '/'],
    disabledFor: { 0: 'b.com', 2: 'c.com', x: 'd.com' },
  });
  expect(await getSettings(page)).toMatchObject({
    enabledFor: ['a.com'],
    disabledFor: ['b.com', 'c.com'],
  });
});

test('what is no setting gets neither into the record nor into the storage', async () => {
  const page = await startStorage();
  const file = { syncSettings: false, disabledFor: ['a.com'], dev_inversion_fixes: 'a.com' };
  await change(page, file);
  await page.evaluate(() => module.UserStorage.saveSyncSetting());
  const stored = await readArea('local');
  // Shows that the save took place, without which the absence of the other key would prove
  // nothing.
  expect(stored).toHaveProperty('disabledFor');
  expect(stored).not.toHaveProperty('dev_inversion_fixes');
});

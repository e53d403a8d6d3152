/*
 * Works the glossary settings as a reader would, with taps, typed text and Enter, and checks what
 * ends up in storage as well as what the panel shows. openSettings starts with the given stored
 * values; ao3_glossary_last_action among them picks the section that is open. Files from the
 * network are played by answer, which has to be set before the step that asks for them. Storing
 * follows a touch with some delay, so a change is usually polled for, while a value that must not
 * have changed is read once.
 */
import type { Page } from 'puppeteer-core';
import { expect, test } from 'vitest';
import {
  MIRROR_FILES_URL,
  RAW_FILES_URL,
} from '../../extensions/reading-assistant/core/project-addresses.ts';
import { answer, requestsTo } from '../harness/index.ts';
import { fillDisk, longText, readStorage } from './extension-storage.ts';
import { getBox, inLayer, isShown, tapOn, textOf, valueOf } from './panel-page.ts';
import { choose, fill, openSettings, scrollAndTap } from './settings-page.ts';

const LOCAL = 'ao3_custom_glossaries';
const RULES = 'ao3_post_replace_rules';
/**
 * Changes along with the glossaries, so an equal value before and after a step means that the step
 * counted as no change.
 */
const VERSION = 'ao3_glossary_state_version';
const glossary = '#setting-local-glossary-select';
const confirm = '#ao3-custom-confirm-modal .confirm';
const cancel = '#ao3-custom-confirm-modal .cancel';

test('a reader’s own glossaries are made and edited', async () => {
  const page = await openSettings({ ao3_glossary_last_action: 'local_manage' });
  // Nothing was stored, yet there is a glossary: the panel makes a first one by itself and
  // switches it on.
  await expect.poll(() => readStorage(LOCAL)).toMatchObject([{ name: '默认', enabled: true }]);
  expect(await valueOf(page, '#setting-local-glossary-name')).toBe('默认');

  await choose(page, glossary, 'create_new');
  await fill(page, '#setting-local-glossary-name', ' Names ');
  await choose(page, '#setting-local-edit-mode', 'translation');
  // The blanks around the typed name are gone. The empty object stands for the first glossary, of
  // which nothing is asked here.
  await expect.poll(() => readStorage(LOCAL)).toMatchObject([{}, { name: 'Names' }]);
  expect(await isShown(page, '#setting-local-glossary-name')).toBe(false);
  // The wide colon is stored as typed, just like the plain one in the next field.
  await fill(page, '#setting-input-local-sensitive', 'Wren：鹪鹩');
  await fill(page, '#setting-input-local-insensitive', 'river:河');
  await choose(page, '#setting-local-edit-mode', 'forbidden');
  await fill(page, '#setting-input-local-forbidden', 'Odile');
  await page.keyboard.press('Enter');
  const names = { sensitive: 'Wren：鹪鹩', insensitive: 'river:河', forbidden: 'Odile' };
  // The terms went to the new glossary; the first one still has none.
  await expect.poll(() => readStorage(LOCAL)).toMatchObject([{ sensitive: '' }, names]);

  const version = await readStorage(VERSION);
  // Enter in a field with the same text as before, and a deletion that is called off, must both
  // leave the version alone. Otherwise translations would be made anew for nothing.
  await scrollAndTap(page, '#setting-input-local-forbidden');
  await page.keyboard.press('Enter');
  await choose(page, '#setting-local-edit-mode', 'delete');
  await tapOn(page, cancel);
  // The list already showed "delete" when the question came up; after the refusal it has to return
  // to what was being edited.
  await expect.poll(() => valueOf(page, '#setting-local-edit-mode')).toBe('forbidden');
  expect(await readStorage(VERSION)).toBe(version);
});

test('a reader’s own glossaries are switched off and deleted', async () => {
  const page = await openSettings({
    ao3_glossary_last_action: 'local_manage',
    ao3_local_glossary_selected_id: 'second',
    [LOCAL]: [
      { id: 'first', name: 'First' },
      { id: 'second', name: 'Second' },
    ],
  });
  await tapOn(page, glossary);
  // The switch lies inside an entry of the open list. A tap on it must not choose that entry,
  // which is why "second" is still selected below.
  await scrollAndTap(page, '.visible [data-value="first"] .toggle-btn');
  await expect.poll(() => readStorage(LOCAL)).toMatchObject([{ enabled: false }, {}]);
  await page.keyboard.press('Escape');
  expect(await valueOf(page, glossary)).toBe('second');

  // With the selected glossary gone, the selection passes to the one that is left.
  await choose(page, '#setting-local-edit-mode', 'delete');
  await tapOn(page, confirm);
  await expect.poll(() => valueOf(page, glossary)).toBe('first');
  await choose(page, '#setting-local-edit-mode', 'delete');
  await tapOn(page, confirm);
  // Deleting the last one makes a new default glossary, under another id, so there is still one to
  // edit.
  await expect.poll(() => valueOf(page, glossary)).not.toBe('first');
  expect(await readStorage(LOCAL)).toMatchObject([{ name: '默认', enabled: true }]);
});

test('replacement rules are stored once there are any: a change makes all translations new', async () => {
  const page = await openSettings({ ao3_glossary_last_action: 'post_replace' });
  await choose(page, '#setting-post-replace-edit-mode', 'name');
  await choose(page, '#setting-post-replace-edit-mode', 'settings');
  expect(await valueOf(page, '#setting-post-replace-select')).toMatch(/^replace_/);
  // The list shows a set of rules that so far exists in the panel alone. Looking at its name and
  // settings stores neither the set nor a new version.
  expect([await readStorage(RULES), await readStorage(VERSION)]).toEqual([undefined, undefined]);
  await fill(page, '#setting-input-post-replace', '甲：乙');
  await page.keyboard.press('Enter');
  await expect.poll(() => readStorage(RULES)).toMatchObject([{ name: '默认', content: '甲：乙' }]);
});

test('replacement rules for which the phone has no room do not pass for stored', async () => {
  // Has to come before the settings are opened, as the limit is meant to hold for a page of the
  // extension from its start.
  await fillDisk();
  const page = await openSettings({ ao3_glossary_last_action: 'post_replace' });
  const field = '#setting-input-post-replace';
  await fill(page, field, 'a');
  // 200,000 random pieces of about a dozen characters make more than two million, well above the
  // limit of 1500 kilobytes. So long a text is set directly instead of typed; the "a" before it is
  // the input of the reader.
  await page.$eval(
    inLayer(field),
    (input, text) => Object.assign(input, { value: text }),
    longText,
  );
  await page.keyboard.press('Enter');
  await page.waitForSelector('#yarrowen-notices >>> ::-p-text(更改未能保存)');
  // The notice alone would not do: no part of the text may have been kept either.
  expect(await readStorage(RULES)).toBeUndefined();
});

test('replacement rules keep their text as typed and always have a name', async () => {
  // The stored set says nothing of being on or off, and the stored selection points to a set that
  // does not exist. The first is filled in as on, the second falls back to the set that is there.
  const page = await openSettings({
    ao3_glossary_last_action: 'post_replace',
    [RULES]: [{ id: 'replace_imp_1', name: '规则 2', content: '' }],
    ao3_post_replace_selected_id: 'deleted',
  });
  // What the list shows as on is applied.
  await expect.poll(() => readStorage(RULES)).toMatchObject([{ enabled: true }]);
  expect(await readStorage('ao3_post_replace_selected_id')).toBe('replace_imp_1');
  await fill(page, '#setting-input-post-replace', ' 甲：乙 ');
  await choose(page, '#setting-post-replace-select', 'create_new');
  // A name of blanks is not taken. As 规则 2 is in use, the new set ends up as 规则 3. The blanks
  // around the rules themselves do stay, unlike those around a name.
  await fill(page, '#setting-post-replace-name', '  ');
  await page.keyboard.press('Enter');
  await expect
    .poll(() => readStorage(RULES))
    .toMatchObject([{ content: ' 甲：乙 ' }, { name: '规则 3', content: '' }]);
});

const folder = 'raw.githubusercontent.com/owner/repo/main';
const library = `${RAW_FILES_URL}/glossaries`;
const METADATA = 'ao3_glossary_metadata';
const imported = '#setting-select-glossary-manage';
const remove = '#online-glossary-delete-btn';
/**
 * A glossary file with its head: the version and maintainer named here are what the panel shows
 * after an import.
 */
const write = (terms: string) => `Version: 2\nMaintainer: Ann\nTerms\n${terms}`;

test('online glossaries are imported, switched off and deleted', async () => {
  const first = `https://${folder}/First.txt`;
  const next = `https://${folder}/Next%20one.txt`;
  answer(`${folder}/Next%20one.txt`, { body: write('river: 河') });
  // A glossary is spread over these three stores, with its address as the key in each. Deleting
  // has to clear all three.
  const stores = [METADATA, 'ao3_imported_glossary', 'ao3_glossary_raw_text_cache'];
  const page = await openSettings({
    ao3_glossary_last_action: 'online_manage',
    ...Object.fromEntries(stores.map((key) => [key, { [first]: {} }])),
  });
  // The first glossary has an empty record, so both details are given as unknown.
  expect(await textOf(page, '#online-glossary-info')).toBe('版本号：未知 ，维护者：未知');
  await fill(page, '#setting-input-glossary-import-url', next);
  await page.keyboard.press('Enter');
  await expect.poll(() => valueOf(page, imported)).toBe(next);
  expect(await textOf(page, '#online-glossary-info')).toBe('版本号：2 ，维护者：Ann');

  await tapOn(page, imported);
  await scrollAndTap(page, `.visible [data-value="${first}"] .toggle-btn`);
  await expect.poll(() => readStorage(METADATA)).toMatchObject({ [first]: { enabled: false } });
  await page.keyboard.press('Escape');
  // The closing list could still lie over the button that is pressed next.
  await page.waitForSelector(inLayer('.custom-dropdown-menu'), { hidden: true });

  // The first press only asks for confirmation, the second deletes.
  const pressTwice = async () => {
    await scrollAndTap(page, remove);
    // Another tap would be the second of a double tap.
    await page.focus(inLayer(remove));
    await page.keyboard.press('Enter');
  };
  await scrollAndTap(page, remove);
  expect(await textOf(page, remove)).toBe('确认删除');
  // Choosing from the list takes the question back, so a press meant for one glossary cannot
  // confirm the deletion of another.
  await choose(page, imported, first);
  expect(await textOf(page, remove)).toBe('删除');
  await pressTwice();
  await expect.poll(() => valueOf(page, imported)).toBe(next);
  for (const key of stores) expect(Object.keys((await readStorage(key)) as object)).toEqual([next]);
  await pressTwice();
  // With no glossary left, the list says so and there is nothing to delete.
  await expect.poll(() => textOf(page, imported)).toBe('暂无术语表');
  expect(await isShown(page, remove)).toBe(false);
});

test('an online glossary for which the phone has no room keeps its old version', async () => {
  const url = `https://${folder}/First.txt`;
  answer(`${folder}/First.txt`, { body: write(`river: ${longText.replaceAll(',', ' ')}`) });
  await fillDisk();
  // The file offers version 2. Finding version 1 afterwards, and nothing else, shows that the
  // record was not changed ahead of the text that could not be stored.
  const metadata = { [url]: { version: '1' } };
  const page = await openSettings({
    ao3_glossary_last_action: 'online_manage',
    [METADATA]: metadata,
  });
  await fill(page, '#setting-input-glossary-import-url', url);
  await page.keyboard.press('Enter');
  await page.waitForSelector('#yarrowen-notices >>> ::-p-text(更改未能保存)');
  expect(await readStorage(METADATA)).toEqual(metadata);
});

test('a glossary that takes its time holds up no other', async () => {
  // Promise runs its function at once, so the real resolve is in place before any request can call
  // this.
  let sendSlow = () => {};
  const isNextAskedFor = new Promise<void>((resolve) => (sendSlow = resolve));
  // Slow is answered once Next has been asked for. If imports waited for one another, Next would
  // never be asked for and the test would run out of time.
  answer(`${folder}/Slow.txt`, async () => {
    await isNextAskedFor;
    return { body: write('tide: 潮') };
  });
  answer(`${folder}/Next.txt`, () => {
    sendSlow();
    return { body: write('river: 河') };
  });
  const page = await openSettings({ ao3_glossary_last_action: 'online_manage' });
  const addresses = ['Slow', 'Next'].map((name) => `https://${folder}/${name}.txt`);
  for (const address of addresses) {
    await fill(page, '#setting-input-glossary-import-url', address);
    await page.keyboard.press('Enter');
  }
  // Sorted on both sides, since Next may well be stored before Slow. Until the first is stored
  // there is no record at all, hence the empty object.
  const readAddresses = async () => Object.keys((await readStorage(METADATA)) ?? {}).toSorted();
  await expect.poll(readAddresses).toEqual(addresses.toSorted());
});

test('the library finds glossaries by other names and imports them', async () => {
  const url = `https://${folder}/River.txt`;
  // The markup in the first name has to appear as plain text. Its tag is the only place where the
  // search below can find 霜河; the second entry has no tags, which the search must bear.
  const entries = [
    { name: '<b>River</b>', tags: ['霜河志'], url, maintainer: 'Ann' },
    { name: 'Lamps', url: `https://${folder}/missing.txt`, maintainer: 'Bea' },
  ];
  answer(`${library}/glossary-index.json`, { body: JSON.stringify(entries) });
  answer(`${folder}/River.txt`, { body: write('river: 河') });
  const page = await openSettings({ ao3_glossary_last_action: 'online_manage' });
  const readNames = () =>
    page.$$eval(inLayer('.lib-item span'), (names) => names.map(({ textContent }) => textContent));
  await tapOn(page, '#btn-open-online-library');
  await expect.poll(readNames).toEqual(['<b>River</b>', 'Lamps']);
  await fill(page, '#lib-search-input', '霜河');
  await expect.poll(readNames).toEqual(['<b>River</b>']);
  await tapOn(page, '.lib-item button');
  await expect.poll(() => valueOf(page, imported)).toBe(url);

  // What was had once is shown when nothing newer comes.
  for (const host of [library, `${MIRROR_FILES_URL}/glossaries`]) {
    // An object where a list is expected, from the main address and the mirror alike, so the
    // refresh gets nothing it can use.
    answer(`${host}/glossary-index.json`, { body: '{}' });
  }
  await tapOn(page, '#lib-btn-refresh');
  await expect.poll(() => requestsTo(`${library}/glossary-index.json?t=`).length).toBe(1);
  await expect.poll(readNames).toEqual(['<b>River</b>']);
  // The unusable answer must not have replaced the list that was kept either.
  expect(await readStorage('ao3_online_library_cache_data')).toBe(JSON.stringify(entries));
});

test('a glossary’s file is shown, searched and leads to its maintainer', async () => {
  const url = `https://${folder}/First.txt`;
  const hidden = `https://${folder}/Hidden.txt`;
  // Both texts are stored already, so the file can be shown without a request. The second glossary
  // is marked as not to be shown.
  const page = await openSettings({
    ao3_glossary_last_action: 'online_manage',
    [METADATA]: { [url]: { feedback: 'Ask <Ann>' }, [hidden]: { visibility: false } },
    ao3_glossary_raw_text_cache: { [url]: '<i>a.b</i>\nA.B\nacb', [hidden]: 'secret' },
  });
  const view = '#btn-view-imported-glossary';
  const readMarks = () =>
    page.$$eval(inLayer('mark'), (marks) =>
      marks.map(({ textContent, classList }) => [textContent, classList.contains('active')]),
    );
  await scrollAndTap(page, view);
  await fill(page, '#gv-search-input', 'a.b');
  // The search takes the dot as a dot and ignores case: "a.b" and "A.B" are found, "acb" is not.
  // The first find is the active one.
  await expect.poll(readMarks).toEqual([
    ['a.b', true],
    ['A.B', false],
  ]);
  // Going back from the first of two finds leads round to the second.
  await tapOn(page, '#gv-btn-prev');
  expect(await textOf(page, '#gv-search-info')).toBe('第 2 项，共 2 项');
  expect(await textOf(page, '#gv-container')).toBe('<i>a.b</i>\nA.B\nacb');

  await tapOn(page, '#gv-btn-action');
  await getBox(page, '#ao3-custom-confirm-modal');
  // The feedback is no web address, so it is shown as text, angle brackets included.
  expect(await textOf(page, '#ao3-custom-confirm-modal')).toContain('Ask <Ann>');
  await tapOn(page, confirm);
  await fill(page, '#gv-search-input', '');
  // Pasting into the emptied search field shows that confirming the dialog has copied the text.
  await page.keyboard.down('Control');
  await page.keyboard.press('v');
  await page.keyboard.up('Control');
  await expect.poll(() => valueOf(page, '#gv-search-input')).toBe('Ask <Ann>');
  await tapOn(page, '#gv-btn-cancel');

  await choose(page, imported, hidden);
  // The text lies in the store, but neither it nor its window may appear, just the message.
  await scrollAndTap(page, view);
  await getBox(page, '#ao3-custom-confirm-modal');
  expect(await textOf(page, '#ao3-custom-confirm-modal')).toContain('此术语表暂未开放预览。');
  expect(await page.$(inLayer('#ao3-glossary-view-modal'))).toBeNull();
});

test('a glossary is asked for only where an import would', async () => {
  const address = 'elsewhere.example/First.txt';
  answer(address, { body: 'private' });
  // There is a record of this glossary but no stored text, so showing it would need a request to a
  // host from which nothing is imported.
  const page = await openSettings({
    ao3_glossary_last_action: 'online_manage',
    [METADATA]: { [`https://${address}`]: {} },
  });
  await scrollAndTap(page, '#btn-view-imported-glossary');
  await expect.poll(() => textOf(page, '#gv-container')).toContain('获取内容失败');
  // The failure has to come before the request, not from its answer.
  expect(requestsTo(address)).toEqual([]);
});

test('feedback goes to the repository’s issues where it has them, else to the given page', async () => {
  const url = `https://${folder}/First.txt`;
  const issuePage = 'github.com/owner/repo/issues/new';
  let sendAnswer = () => {};
  const wait = new Promise<void>((resolve) => (sendAnswer = resolve));
  // The answer is held back until the test lets it go, so that the label shown while the issues
  // page is being looked up can be read.
  answer(issuePage, async () => {
    await wait;
    // A repository without issues; the address given as feedback has to be used instead.
    return { status: 404 };
  });
  answer('github.com/ann', { body: '<!doctype html><title>Ann</title>' });
  const page = await openSettings({
    ao3_glossary_last_action: 'online_manage',
    [METADATA]: { [url]: { feedback: 'https://github.com/ann' } },
    ao3_glossary_raw_text_cache: { [url]: 'text' },
  });
  await scrollAndTap(page, '#btn-view-imported-glossary');
  const feedback = '#gv-btn-action';
  // Listens before the tap, because the tab opens at once and not when the lookup is done.
  const opened = new Promise<Page | null>((resolve) => page.once('popup', resolve));
  await tapOn(page, feedback);
  const tab = (await opened)!;
  expect(await textOf(page, feedback)).toBe('检测中...');
  sendAnswer();
  await expect.poll(() => tab.title()).toBe('Ann');
  // The page in the new tab gets no hold on the settings page that opened it.
  expect(await tab.evaluate(() => window.opener)).toBeNull();
  await tab.close();
});

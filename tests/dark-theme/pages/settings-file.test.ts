/*
 * Checks that settings come back from the file they were exported to, and that files with bad
 * content are refused. Each test starts from known settings on the Advanced tab and compares what
 * the background holds before and after. Importing goes through one helper, which writes the text
 * into a temporary folder, confirms the dialogue, uploads the file and hands back the caption that
 * the page answers with.
 */
import { mkdtemp, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { ElementHandle, Page } from 'puppeteer-core';
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest';
import { DEFAULT_THEME } from '../../../extensions/dark-theme/shared/settings.ts';
import { getData, startWithSettings } from '../ask-background.ts';
import { openOptions } from './options-page.ts';

let folder: string;
let page: Page;

beforeAll(async () => {
  folder = await mkdtemp(join(tmpdir(), 'settings-'));
});
afterAll(() => rm(folder, { recursive: true }));
beforeEach(async () => {
  // Both values differ from what a reset leaves (an empty list and true), so the test of the reset
  // can see it happen.
  await startWithSettings({ disabledFor: ['a.example'], enabledByDefault: false });
  page = await openOptions('Advanced');
});

const settings = async () => (await getData()).settings;

/** Gives what the page says to the file. */
async function importFile(text: string): Promise<string> {
  const file = join(folder, 'Noctilumen-Settings.json');
  await writeFile(file, text);
  // Without a display, the chooser is cancelled at once.
  await page.evaluate(() => (HTMLInputElement.prototype.click = () => {}));
  await page.click('.advanced__import-settings-button');
  await page.click('.message-box__button-ok');
  const input = (await page.$('input[type=file]')) as ElementHandle<HTMLInputElement>;
  await input.uploadFile(file);
  const caption = await page.waitForSelector('.message-box__caption');
  const message = await caption!.evaluate((label) => label.textContent);
  await page.click('.message-box__button-ok');
  // The box must be gone before the next import, which looks for a button of the same class.
  expect(await page.$('.message-box')).toBeNull();
  return message;
}

test('settings return from their file after a reset', async () => {
  const before = await settings();
  const { name, text } = await page.evaluate(async () => {
    const links: HTMLAnchorElement[] = [];
    // The link is caught instead of followed, so nothing is saved. It is read in the same turn as
    // the click, which means that the export has to create it synchronously.
    HTMLAnchorElement.prototype.click = function () {
      links.push(this);
    };
    document.querySelector<HTMLElement>('.advanced__export-settings-button')!.click();
    return { name: links[0]!.download, text: await (await fetch(links[0]!.href)).text() };
  });
  expect(name).toBe('Noctilumen-Settings.json');

  await page.click('.reset-button');
  await page.click('.message-box__button-ok');
  await expect.poll(settings).toMatchObject({ disabledFor: [], enabledByDefault: true });
  expect(await importFile(text)).toBe('Settings imported');
  await expect.poll(settings).toEqual(before);
});

test('broken files change nothing, incomplete ones leave whole themes', async () => {
  const before = await settings();
  expect(await importFile('{')).toBe('Failed to read file');
  expect(await importFile('{"theme":{"brightness":250}}')).toBe(
    'The given file has incorrect JSON: Unexpected value for "brightness": 250',
  );
  expect(await settings()).toEqual(before);
  expect(await importFile('{"theme":{"brightness":50}}')).toBe('Settings imported');
  // The file names brightness alone, yet the keys must equal those of DEFAULT_THEME, in the same
  // order.
  await expect
    .poll(async () => Object.keys((await settings()).theme))
    .toEqual(Object.keys(DEFAULT_THEME));
  expect((await settings()).theme.brightness).toBe(50);
});

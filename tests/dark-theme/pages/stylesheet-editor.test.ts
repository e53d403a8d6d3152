/*
 * Checks the editor for the style sheets of the static theme: which site it edits, how it keeps
 * drafts, and how text is applied or reset. The editor is opened directly or from the popup, which
 * determines the site. Typed text stays a draft until Apply stores it in the theme, so the tests
 * compare the text area, the note about drafts and the stored settings.
 */
import type { Page } from 'puppeteer-core';
import { beforeEach, expect, test } from 'vitest';
import { DEFAULT_THEME } from '../../../extensions/dark-theme/shared/settings.ts';
import { auditPage } from '../../harness/audit.ts';
import { openExtensionPage, openPage, reloadExtensionPage, styleOf } from '../../harness/index.ts';
import { changeSettings, getData, setTheme, startWithSettings } from '../ask-background.ts';
import { findPage, openPopup } from '../popup/open-popup.ts';

const theme = { ...DEFAULT_THEME, engine: 'staticTheme' } as const;

beforeEach(() => startWithSettings({ theme }));

const openEditor = () =>
  openExtensionPage('noctilumen', '/ui/stylesheet-editor/index.html', { phone: true });

const titleOf = (page: Page) => page.$eval('.sub-title', (label) => label.textContent);
const textOf = (page: Page) => page.$eval('.editor', (area) => (area as HTMLTextAreaElement).value);

const rule = 'body { outline: 3px solid red }';

/**
 * The popup is closed again once the editor is found, so that the next call opens one for the page
 * that is in front by then.
 */
async function openEditorFromPopup(): Promise<Page> {
  const popup = await openPopup({ phone: true });
  await popup.click('.static-edit-button');
  const page = await findPage('Noctilumen CSS editor');
  await popup.close();
  return page;
}

test('the editor shows the site that the popup was opened on, and keeps a draft for each', async () => {
  const custom = (site: string) => ({ url: [site], theme });
  await changeSettings({ customThemes: [custom('letters.example'), custom('maps.example')] });
  const letters = await openPage('https://letters.example/');
  const page = await openEditorFromPopup();
  await expect.poll(() => titleOf(page)).toBe('letters.example');
  await page.type('.editor', rule);

  // From here on the test keeps using the first editor page: opening the editor for another site
  // has to switch that page over instead of leaving it at letters.example.
  await openPage('https://maps.example/');
  await openEditorFromPopup();
  await expect.poll(() => titleOf(page)).toBe('maps.example');
  expect(await textOf(page)).toBe('');
  // A change that has nothing to do with style sheets must not cost the draft.
  await changeSettings({ detectDarkTheme: false });

  await letters.bringToFront();
  await openEditorFromPopup();
  await expect.poll(() => titleOf(page)).toBe('letters.example');
  // The draft has to survive a reload too, so it can't live in the text area alone.
  await reloadExtensionPage(page);
  expect(await textOf(page)).toBe(rule);
  await page.click('.button--apply');
  await expect.poll(() => styleOf(letters, 'body', 'outline-style')).toBe('solid');
  const sheets = (await getData()).settings.customThemes.map((item) => item.theme.stylesheet);
  // Applying stores the sheet for the site on display only; the one for maps.example stays empty.
  expect(sheets).toEqual([rule, '']);
});

test('a draft says that it is one, until the same text is in force', async () => {
  const page = await openEditor();
  // The optional chaining gives undefined when there is no note, which is what the polls below
  // wait for.
  const noteOf = () => page.$eval('main', (main) => main.querySelector('.draft-note')?.textContent);
  await page.keyboard.type(rule);
  expect(await noteOf()).toBe('Draft, not applied');
  expect(await auditPage(page)).toEqual([]);
  // The sheet comes into force from outside, without Apply. Since it equals the draft, the note
  // has to go by itself.
  await setTheme({ stylesheet: rule });
  await expect.poll(noteOf).toBeUndefined();
  // Taking away the closing brace makes the text differ from the sheet in force, so it counts as a
  // draft again, even after a reload.
  await page.keyboard.press('Backspace');
  await reloadExtensionPage(page);
  expect(await textOf(page)).toBe(rule.slice(0, -1));
  expect(await noteOf()).toBe('Draft, not applied');
  await page.click('.button--apply');
  await expect.poll(noteOf).toBeUndefined();
});

test('the style sheet for all websites is written and reset', async () => {
  await openPage('https://letters.example/');
  const page = await openEditor();
  // No custom theme names letters.example here, so the editor works on the general theme.
  expect(await titleOf(page)).toBe('All websites');
  expect(await auditPage(page)).toEqual([]);
  await page.keyboard.type(rule);
  await page.click('.button--apply');
  const stored = async () => (await getData()).settings.theme.stylesheet;
  await expect.poll(stored).toBe(rule);
  await page.click('.buttons ::-p-text(Reset changes)');
  await page.click('.message-box__button-ok');
  await expect.poll(stored).toBe('');
  await expect.poll(() => textOf(page)).toBe('');
  // After the box is closed the focus goes back to the text area, so that one can type on.
  expect(await page.$('.editor:focus')).toBeTruthy();
});

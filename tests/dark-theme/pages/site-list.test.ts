/*
 * Drives the site list of the options page as a user would, and checks that what is typed, removed
 * or cleared ends up in the stored settings. Each test starts with four disabled sites and reads
 * two sides: the text boxes on the page and the list that the background keeps. Several tests let
 * a change from elsewhere arrive during an edit, since the page redraws its rows while somebody is
 * typing in them. Stored values are mostly polled, as they follow the page with a delay.
 */
import type { Page } from 'puppeteer-core';
import { beforeEach, expect, test } from 'vitest';
import { openPage } from '../../harness/index.ts';
import { tap } from '../../harness/phone-screen.ts';
import { changeSettings, getData, startWithSettings } from '../ask-background.ts';
import { openOptions } from './options-page.ts';

const sites = ['a.example', 'b.example', 'c.example', 'd.example'];

let page: Page;

beforeEach(async () => {
  await startWithSettings({ disabledFor: sites });
  page = await openOptions('Site List');
});

const stored = async () => (await getData()).settings.disabledFor;
/**
 * The last box is the empty row for a new site, so a full list reads as the sites followed by an
 * empty string.
 */
const shown = () =>
  page.$$eval('.site-list__textbox', (boxes) =>
    boxes.map((box) => (box as HTMLInputElement).value),
  );
/**
 * Gives -1 when the focus is outside the text boxes.
 */
const focusedRow = () =>
  page.$$eval('.site-list__textbox', (boxes) => boxes.indexOf(document.activeElement!));
const remove = (site: string) => page.click(`[aria-label="Remove ${site}"]`);

async function typeInRow(row: number, text: string): Promise<void> {
  const boxes = await page.$$('.site-list__textbox');
  // Three clicks select the whole entry, so that typing replaces it instead of adding to it.
  await boxes[row]!.click({ count: 3 });
  await page.keyboard.type(text);
}

/** Settles when the page has heard of the new list. */
async function changeElsewhere(disabledFor: string[]): Promise<void> {
  // The listener has to be in place before the settings change, or the message could pass unheard.
  // The promise is parked on globalThis because returning it here would make evaluate wait for a
  // message that nobody has caused yet.
  await page.evaluate(() => {
    const told = new Promise<void>((resolve) => {
      browser.runtime.onMessage.addListener(() => resolve());
    });
    Object.assign(globalThis, { told });
  });
  await changeSettings({ disabledFor });
  await page.evaluate('told');
}

test('sites are added, changed and removed one after another', async () => {
  expect(await focusedRow(), 'the empty row').toBe(4);
  // The spaces around the first entry are dropped. Each Enter moves on to a fresh empty row, so
  // the focus goes from row 4 over 5 to 6.
  await page.keyboard.type(' e.example \nf.example\n');
  expect(await focusedRow()).toBe(6);
  await remove('a.example');
  await remove('c.example');
  // After a.example is gone, c.example stands in row 1; when it goes too, the focus stays at 1,
  // where d.example has moved up.
  expect(await focusedRow()).toBe(1);
  await typeInRow(0, 'bb.example\n');
  expect(await shown()).toEqual(['bb.example', 'd.example', 'e.example', 'f.example', '']);
  await expect.poll(stored).toEqual(['bb.example', 'd.example', 'e.example', 'f.example']);
});

test('edits outlive changes of other settings', async () => {
  // The two removals run between two unrelated changes, without waiting for either. News of those
  // changes still carries the old list and must not bring the removed sites back.
  await Promise.all([
    changeSettings({ detectDarkTheme: false }),
    page.evaluate(() => {
      for (const site of ['a.example', 'b.example']) {
        document.querySelector<HTMLElement>(`[aria-label="Remove ${site}"]`)!.click();
      }
    }),
    changeSettings({ detectDarkTheme: true }),
  ]);
  await expect.poll(stored).toEqual(['c.example', 'd.example']);
  expect(await shown()).toEqual(['c.example', 'd.example', '']);
});

test('who goes on to another row types there', async () => {
  const manySites = Array.from({ length: 30 }, (_, i) => `${i}.example`);
  await changeSettings({ disabledFor: manySites });
  await expect.poll(shown).toContain('5.example');
  const list = '.site-list__v-scroll-root';
  // The list is put at its top first, so that row numbers among the drawn boxes match positions in
  // the stored list.
  await page.$eval(list, (root) => root.scrollTo(0, 0));
  await expect.poll(async () => (await shown())[0]).toBe('0.example');

  await typeInRow(0, 'x.example');
  // Nothing confirms row 0 but the move to row 2. Storing x.example must neither scroll the list
  // nor take the focus, or the rest of the text typed below would not complete y.example in row 2.
  await typeInRow(2, 'y');
  expect(await page.$eval(list, (root) => root.scrollTop), 'the list stays in place').toBe(0);
  await page.keyboard.type('.example\n');
  await expect.poll(stored).toEqual(manySites.with(0, 'x.example').with(2, 'y.example'));
});

test('who empties one row and then removes another loses no third', async () => {
  // Clicking the cross also leaves the emptied row, so a.example goes and the rows below move up
  // during the click. The cross of c.example must still count for c.example and not for d.example,
  // which takes its place.
  await typeInRow(0, ' ');
  await remove('c.example');
  await expect.poll(stored).toEqual(['b.example', 'd.example']);
});

test('a tap on the cross removes the site whose text was just edited', async () => {
  page = await openOptions('Site List', { phone: true });
  await typeInRow(1, 'edited.example');
  // The label still names b.example, because the edited text has not been confirmed. The tap must
  // remove the entry and not store edited.example in its place.
  const cross = (await page.$('[aria-label="Remove b.example"]'))!;
  const { x, y, width, height } = (await cross.boundingBox())!;
  await tap(page, { x: x + width / 2, y: y + height / 2 });
  await expect.poll(stored).toEqual(sites.toSpliced(1, 1));
  expect(await shown()).toEqual([...sites.toSpliced(1, 1), '']);
});

test('what other pages add and remove takes nothing from who is typing', async () => {
  await page.keyboard.type('new.');
  // The empty row moves from index 4 to 3 while it holds half a word. The remaining letters have
  // to land in the same text, and new.example is added to the list as it is now.
  await changeElsewhere(['c.example', 'd.example', 'other.example']);
  await page.keyboard.type('example\n');
  await expect.poll(stored).toEqual(['c.example', 'd.example', 'other.example', 'new.example']);

  await typeInRow(1, 'dd.');
  // Row 1 holds d.example, which becomes row 0 when c.example goes. The edit has to follow its
  // site: dd.example replaces d.example, not the other.example that now stands in row 1.
  await changeElsewhere(['d.example', 'other.example']);
  await page.keyboard.type('example\n');
  await expect.poll(stored).toEqual(['dd.example', 'other.example']);
  expect(await shown()).toEqual(['dd.example', 'other.example', '']);
});

test('what is refused or there already does not stay', async () => {
  // b.example is in the list already, so the entry vanishes and no second copy appears.
  await page.keyboard.type('b.example\n');
  expect(await shown()).toEqual([...sites, '']);
  await page.keyboard.type('/\n');
  // The page waits a second for the list that it has sent.
  await expect.poll(shown).toEqual([...sites, '']);
  expect(await stored()).toEqual(sites);
});

test('the list follows the choice of websites, and clearing empties both', async () => {
  // With enabledByDefault off, the page shows enabledFor instead of the disabled sites set before
  // the test.
  await changeSettings({ enabledByDefault: false, enabledFor: ['only.example'] });
  await expect.poll(shown).toEqual(['only.example', '']);
  await page.click('.clear-site-list-button');
  // The cancelled round must leave the page usable, as the same button is clicked again right
  // after it.
  await page.click('.message-box__button-cancel');
  await page.click('.clear-site-list-button');
  await page.click('.message-box__button-ok');
  await expect.poll(shown).toEqual(['']);
  // Only enabledFor was on display, but clearing has to empty the hidden disabledFor as well.
  const { enabledFor, disabledFor } = (await getData()).settings;
  expect([enabledFor, disabledFor]).toEqual([[], []]);
});

test('an expression that would hold up all pages is ignored, and the list says so', async () => {
  // The optional dot inside a repeated group lets a run of letters be split in exponentially many
  // ways. Sixty times the letter a, followed by no .a.example, would make a matcher try them all.
  const expression = String.raw`/^https:\/\/(\w+\.?)+\.a\.example/`;
  await changeSettings({ disabledFor: [expression], enabled: true });
  // The page is opened before the options, so that there is an address on which matching has been
  // given up by the time the list is read.
  await openPage(`${'a'.repeat(60)}.example`);
  page = await openOptions('Site List');
  const text = () => page.$eval('.site-list-tab', (tab) => tab.textContent);
  await expect.poll(text).toContain(`too long to match: ${expression}`);
});

test('a long list draws a screenful', async () => {
  await changeSettings({ disabledFor: Array.from({ length: 5000 }, (_, i) => `${i}.example`) });
  await expect.poll(shown).toContain('3.example');
  await page.click('[aria-label="Remove 3.example"]');
  await expect.poll(shown).toContain('4.example');
  // Of 5000 sites fewer than 40 get a text box, also after a removal has redrawn the list.
  expect((await shown()).length).toBeLessThan(40);
});

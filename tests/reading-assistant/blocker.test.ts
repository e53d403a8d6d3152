/*
 * Tests how works on a listing page are folded, opened and shown again. Rules go into the
 * extension's storage, some before the page opens and some while it is open, and the notes,
 * classes and positions in the page show their effect. Stored rules outlast the page, so they are
 * blanked at the end of a test, through afterUse, or at the start of the next one.
 */
import type { Page } from 'puppeteer-core';
import { expect, test } from 'vitest';
import { openPage } from '../harness/index.ts';
import { afterUse } from '../harness/session.ts';
import { addToStorage, readStorage } from './extension-storage.ts';
import { sitePages } from './localisation/site-pages.ts';
import { answerSlowly } from './slow-answer.ts';

/**
 * Declared with var, because only then does TypeScript also accept the name as a property of
 * window.
 */
declare global {
  /** How many works that are to be folded each frame has shown. */
  var countsOfShown: number[] | undefined;
}

const listing = 'archiveofourown.org/tags/The%20Lantern%20Coast%20(TV)/works';

/**
 * Gives the notes in document order, and an empty array when there are none, so it can be polled
 * for their absence as well.
 */
const notesOf = (page: Page) =>
  page.$$eval('.ao3-blocker-note', (notes) => notes.map((note) => note.textContent));

test('works are folded with their reasons, and open again', async () => {
  // The page shows both of them in Chinese.
  await addToStorage({ ao3_blocker_tags_black: "'Major Character Death', 'Explicit'" });
  const page = await openPage(listing, { loggedIn: true, phone: true });
  await expect.poll(() => notesOf(page)).toContain("屏蔽原因: 标签 'Major Character Death'");
  expect(await notesOf(page)).toContain("屏蔽原因: 标签 'Explicit'");
  const work = '.ao3-blocker-work';
  const isOpen = () => page.$eval(work, (entry) => entry.classList.contains('ao3-blocker-unhide'));
  await page.click(`${work} .ao3-blocker-toggle`);
  expect(await isOpen()).toBe(true);
  // Enter on the focused toggle has to do what the click did, so that a work can be folded without
  // a pointer.
  await page.focus(`${work} .ao3-blocker-toggle`);
  await page.keyboard.press('Enter');
  expect(await isOpen()).toBe(false);

  // Another page switches the blocker off: this one is as the site made it.
  const original = await page.$eval(work, (entry) => entry.id);
  // The id was read first: once the blocker is off, no class is left by which to find the same
  // work again.
  await addToStorage({ ao3_blocker_enabled: false });
  await expect.poll(() => page.$('[class*="ao3-blocker"]')).toBeNull();
  expect(await page.$eval(`#${original}`, (entry) => entry.querySelector('.header') !== null)).toBe(
    true,
  );
  await addToStorage({ ao3_blocker_enabled: true, ao3_blocker_tags_black: '' });
});

test('the work at the top stays there when it is folded with others above it', async () => {
  const page = await openPage(listing, { loggedIn: true, phone: true });
  await page.waitForFunction(() => window.yarrowen_running);
  // Cuts "work_" off, so that "work_123" becomes "123", the form in which the rule below lists
  // works.
  const ids = await page.$$eval('li.blurb', (works) => works.map(({ id }) => id.slice(5)));
  const work = `#work_${ids[8]}`;
  const getTop = () => page.$eval(work, (entry) => entry.getBoundingClientRect().top);
  await page.$eval(work, (entry) => entry.scrollIntoView());
  const top = await getTop();
  // Registered before the rule is written, so the rule is removed even if a later step fails.
  afterUse(() => addToStorage({ ao3_blocker_content_id: '' }));
  // Takes the works with index 2 to 8. Six works above the watched one fold together with it and
  // the page gets shorter there, so its top would move unless the scroll position followed.
  await addToStorage({ ao3_blocker_content_id: ids.slice(2, 9).join() });
  await page.waitForSelector(`${work}.ao3-blocker-work`);
  // The browser scrolls by whole pixels of the screen.
  expect(Math.abs((await getTop()) - top)).toBeLessThan(2);
});

test('Alt and a click block a tag at once, also in works that come later', async () => {
  const page = await openPage(listing, { loggedIn: true });
  await page.waitForFunction(() => window.yarrowen_running);
  await page.evaluate(() => {
    const link = document.querySelector('li.freeforms a.tag')!;
    // A typographic apostrophe here and a straight one in the copy below: the single rule made by
    // the click has to match both spellings.
    link.textContent = 'Harry’s Wand';
    // Bubbling lets a listener further up receive the click, and being cancelable lets that
    // listener keep the link from being followed.
    link.dispatchEvent(new MouseEvent('click', { altKey: true, bubbles: true, cancelable: true }));
  });
  await expect.poll(() => notesOf(page)).toEqual(["屏蔽原因: 标签 'Harry’s Wand'"]);
  await page.evaluate(() => {
    const copy = document.querySelector('.ao3-blocker-processed')!.cloneNode(true) as Element;
    // Without this mark the copy counts as a work that has not been looked at yet, like one that
    // is added to the page later.
    copy.classList.remove('ao3-blocker-processed');
    copy.querySelector('a.tag')!.textContent = "Harry's Wand";
    document.querySelector('ol.work')!.append(copy);
  });
  await expect.poll(async () => (await notesOf(page)).length).toBe(2);
});

test('rules name authors, tags and warnings in either language', async () => {
  await addToStorage({ ao3_blocker_content_author: 'Anonymous', ao3_blocker_tags_black: '' });
  const page = await openPage(listing, { loggedIn: true });
  // One of the two works is a gift.
  await expect.poll(() => notesOf(page)).toEqual(Array(2).fill("屏蔽原因: 作者 'Anonymous'"));
  await addToStorage({ ao3_blocker_content_author: '匿名' });
  await expect.poll(() => notesOf(page)).toEqual(Array(2).fill("屏蔽原因: 作者 '匿名'"));
  for (const tag of ['Work in Progress', '连载中']) {
    // Both rules change in one write, so no author rule is left that could account for a note.
    await addToStorage({ ao3_blocker_content_author: '', ao3_blocker_tags_black: tag });
    await expect.poll(() => notesOf(page)).toContain(`屏蔽原因: 标签 '${tag}'`);
  }
  await addToStorage({ ao3_blocker_tags_black: '' });
  await expect.poll(() => notesOf(page)).toEqual([]);

  const warning = 'li.warnings a[href*="Choose%20Not%20To%20Use"]';
  expect(await page.$eval(warning, (link) => link.textContent)).toBe('不使用 Archive 预警');
  await page.$eval(warning, (link) =>
    link.dispatchEvent(new MouseEvent('click', { altKey: true, bubbles: true, cancelable: true })),
  );
  await expect.poll(() => notesOf(page)).not.toEqual([]);
  // The link reads Chinese in the page, yet the rule is stored with the English name, and in
  // quotes.
  expect(await readStorage('ao3_blocker_tags_black')).toBe(
    "'Creator Chose Not To Use Archive Warnings'",
  );
});

test('a list that arrives slowly never shows what is blocked', async () => {
  await addToStorage({ ao3_blocker_tags_black: '*lantern*' });
  // The listing is the host followed by the path, so the end of the address finds the matching
  // page.
  const { markup } = sitePages.find(({ path }) => listing.endsWith(path))!;
  const countShown = () => {
    // Passes over a work that has none after it yet, since the last one in a list that is still
    // arriving may be incomplete.
    const fandoms = [...document.querySelectorAll('li.blurb:has(+ li) .fandoms .tag')];
    (window.countsOfShown ??= []).push(fandoms.filter((tag) => tag.checkVisibility()).length);
  };
  answerSlowly(listing, markup, countShown);
  const page = await openPage(listing, { loggedIn: true });
  // Once all of it is there.
  await page.waitForFunction(() => window.yarrowen_running);
  expect(await notesOf(page)).not.toEqual([]);
  const counts = await page.evaluate(() => window.countsOfShown!);
  // Several counts show that the list was watched while it grew. Without them, a highest count of
  // 0 would prove little.
  expect(counts.length).toBeGreaterThan(2);
  expect(Math.max(...counts)).toBe(0);
  await addToStorage({ ao3_blocker_tags_black: '' });
});

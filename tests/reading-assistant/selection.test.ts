import type { Page } from 'puppeteer-core';
import { expect, test } from 'vitest';
import { swipe } from '../harness/phone-screen.ts';
import { evaluateInBrowserWindow, setPreference } from '../harness/session.ts';
import { addToStorage } from './extension-storage.ts';
import { countTranslations, openChapter, serveTranslations } from './translated-page.ts';

const fullPage = { ao3_translation_mode: 'full_page' };

const pressButton = (page: Page) =>
  page.evaluate(() => document.dispatchEvent(new CustomEvent('ao3-fab-clicked')));

/** The site's own text in the selection, and which of its ends the reader moves. */
const getSelected = (page: Page) =>
  page.evaluate(() => {
    const selection = getSelection()!;
    const content = selection.getRangeAt(0).cloneContents();
    const added = '.ao3-translated-content, .ao3-translated-title, #yarrowen-host';
    for (const element of content.querySelectorAll(added)) element.remove();
    return { text: content.textContent, direction: selection.direction };
  });

test.each<{ what: string; select: () => void }>([
  {
    what: 'a word',
    select: () => {
      const text = document.querySelector('p')!.firstChild!;
      getSelection()!.setBaseAndExtent(text, 4, text, 8);
    },
  },
  {
    what: 'a whole paragraph',
    select: () => getSelection()!.selectAllChildren(document.querySelector('p')!),
  },
  {
    what: 'two paragraphs, backwards from a comment',
    select: () => {
      const [first, second] = document.querySelectorAll('p');
      getSelection()!.setBaseAndExtent(second!.lastChild!, 3, first!.firstChild!, 4);
    },
  },
  {
    what: 'a title',
    select: () => getSelection()!.selectAllChildren(document.querySelector('h3')!),
  },
  {
    what: 'a line, and another beside paragraphs',
    select: () => {
      const { lastChild } = document.querySelector('[role="article"]')!;
      getSelection()!.setBaseAndExtent(document.querySelector('br + * em')!, 0, lastChild!, 12);
    },
  },
  { what: 'the page', select: () => document.execCommand('selectAll') },
])('$what stays selected when its translation comes and goes', async ({ what, select }) => {
  serveTranslations();
  const page = await openChapter(
    `<p>The tide <em>${what}</em></p><p>Gulls<br><em>walk</em> about ${what}.<!-- end --></p>
      Fog hides ${what}.`,
    fullPage,
    `Landfall ${what}`,
  );
  await page.evaluate(select);
  const selected = await getSelected(page);
  await pressButton(page);
  await expect.poll(() => countTranslations(page)).toBe(4);
  await page.waitForSelector('.ao3-translated-title');
  expect(await getSelected(page)).toEqual(selected);
  await pressButton(page);
  await expect.poll(() => countTranslations(page)).toBe(0);
  expect(await getSelected(page)).toEqual(selected);
});

test.each([
  // Phones would show handles and a copy bar for an empty range.
  { start: 'translation', end: 'translation', left: undefined },
  { start: 'text', end: 'translation', left: 'Fog' },
  { start: 'translation', end: 'next text', left: 'Dew' },
])('a selection from $start to $end keeps what is left when translations go', async (row) => {
  serveTranslations();
  const page = await openChapter('<p>Fog</p><p>Dew</p>', fullPage, '');
  await pressButton(page);
  await expect.poll(() => countTranslations(page)).toBe(2);
  await page.evaluate(({ start, end }) => {
    const findText = (part: string) => {
      const passages = document.querySelectorAll('p > span');
      return passages[['text', 'translation', 'next text'].indexOf(part)]!.firstChild!;
    };
    getSelection()!.setBaseAndExtent(findText(start), 0, findText(end), 3);
  }, row);
  await pressButton(page);
  await expect.poll(() => countTranslations(page)).toBe(0);
  const left = await page.evaluate(() => {
    const selection = getSelection()!;
    return selection.isCollapsed ? undefined : selection.toString().trim();
  });
  expect(left).toBe(row.left);
});

test.each([
  { what: 'a word', start: 6, text: 'tide' },
  { what: 'a line', start: 0, text: 'The tide' },
])('$what stays selected when the reading format takes the blanks', async ({ start, text }) => {
  const page = await openChapter('<p>\u3000\u3000The tide</p>');
  await page.$eval(
    'p',
    ({ firstChild: line }, offset) => getSelection()!.setBaseAndExtent(line!, offset, line!, 10),
    start,
  );
  const params = { indent: 'force_indent', indentElements: ['work_text'] };
  await addToStorage({ ao3_formatting_profiles: [{ id: 'fmt_default', params }] });
  await expect.poll(() => page.$eval('p', (p) => p.textContent)).toBe('The tide');
  expect(await page.evaluate(() => getSelection()!.toString())).toBe(text);
});

/** Sets what Firefox has on phones, and gives the text that its copy bar is for from then on. */
async function followCopyBar(): Promise<() => Promise<unknown>> {
  await setPreference('layout.accessiblecaret.enabled', true);
  await setPreference('layout.accessiblecaret.script_change_update_mode', 1);
  const report = `addEventListener('mozcaretstatechanged', (event) =>
    sendAsyncMessage('copy-bar', event.caretVisible ? event.selectedTextContent : ''), true)`;
  await evaluateInBrowserWindow(`{
    const { messageManager } = gBrowser.selectedBrowser;
    messageManager.addMessageListener('copy-bar', ({ data }) => (globalThis.copyBarText = data));
    messageManager.loadFrameScript('data:,' + encodeURIComponent(\`${report}\`), false);
  }`);
  return () => evaluateInBrowserWindow('globalThis.copyBarText');
}

test('the handles and the copy bar stay as well', async () => {
  serveTranslations();
  const page = await openChapter('<p>Handles</p>', fullPage, '');
  const getCopyBarText = await followCopyBar();
  const { x, y } = await page.$eval('p', (p) => {
    const { left, top, height } = p.getBoundingClientRect();
    return { x: left + 20, y: top + height / 2 };
  });
  // Until the browser takes it for a long press.
  await swipe(page, Array<{ x: number; y: number }>(50).fill({ x, y }));
  await expect.poll(getCopyBarText).toBe('Handles');
  await pressButton(page);
  await expect.poll(() => countTranslations(page)).toBe(1);
  // The browser tells of its handles with the next frame.
  await page.evaluate(() => new Promise(requestAnimationFrame));
  expect(await getCopyBarText()).toBe('Handles');
});

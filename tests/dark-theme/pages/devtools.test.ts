import type { Page } from 'puppeteer-core';
import { afterEach, beforeEach, expect, test } from 'vitest';
import type { ThemeRecord } from '../../../extensions/dark-theme/shared/settings.ts';
import { separator } from '../../../extensions/dark-theme/shared/site-fixes/format.ts';
import type { DevToolsDataRecord } from '../../../extensions/dark-theme/shared/ui-data.ts';
import { auditPage } from '../../harness/audit.ts';
import {
  evaluateInBackground,
  openExtensionPage,
  openPage,
  reloadExtensionPage,
  styleOf,
} from '../../harness/index.ts';
import { askBackground, changeSettings, setTheme, startWithSettings } from '../ask-background.ts';

interface Answer {
  data: DevToolsDataRecord;
}

beforeEach(() => startWithSettings());
afterEach(async () => {
  for (const type of ['filter', 'static'] as const) {
    await askBackground({ type: 'ui-bg-reset-dev-fixes', data: { type } });
  }
  await evaluateInBackground('noctilumen', () => localStorage.clear());
});

/** Opens on the fixes of the engine in use. */
const openEditor = (options?: { phone: boolean }) =>
  openExtensionPage('noctilumen', '/ui/devtools/index.html', options);

const textOf = (page: Page) => page.$eval('.editor', (area) => (area as HTMLTextAreaElement).value);

const errorOf = (page: Page) => page.$eval('.error-text', (label) => label.textContent);

const sitesOf = (page: Page) =>
  page.$$eval('.config-editor-per-site__url', (items) => items.map((item) => item.textContent));

async function openSite(page: Page, site: string): Promise<void> {
  await page.click('[role=tab] ::-p-text(Per Site Editor)');
  await search(page, site);
  await page.click('.config-editor-per-site__url');
}

async function search(page: Page, text: string): Promise<void> {
  await page.click('.js-search', { count: 3 });
  await page.keyboard.type(text);
}

async function replaceText(page: Page, text: string): Promise<void> {
  await page.$eval('.editor', (area) => {
    (area as HTMLTextAreaElement).focus();
    (area as HTMLTextAreaElement).select();
  });
  await page.evaluate((newText) => document.execCommand('insertText', false, newText), text);
}

async function confirm(page: Page, button: string): Promise<void> {
  await page.click(`.buttons ::-p-text(${button})`);
  await page.click('.message-box__button-ok');
}

/** Has other settings change, and the page drawn with them. */
async function redraw(page: Page): Promise<void> {
  await page.evaluate(() => {
    const drawn = new Promise((resolve) => {
      browser.runtime.onMessage.addListener(() => {
        // The answer follows the one that the page has asked for.
        const port = browser.runtime.connect({ name: 'ui-bg-get-devtools-data' });
        port.onMessage.addListener(resolve);
      });
    });
    Object.assign(globalThis, { drawn });
  });
  await changeSettings({ detectDarkTheme: false });
  await page.evaluate('drawn');
}

test('a fix is on the open page at once, until it is reset', async () => {
  const site = await openPage('https://letters.example/');
  const outline = () => styleOf(site, 'body', 'outline-style');
  const page = await openEditor();
  await replaceText(page, 'letters.example\nCSS \nbody { outline: 3px solid red }');
  await page.click('.button--apply');
  await expect.poll(outline).toBe('solid');
  await expect
    .poll(() => textOf(page))
    .toBe('letters.example\n\nCSS\nbody { outline: 3px solid red }\n');

  await confirm(page, 'Reset changes');
  await expect.poll(outline).toBe('none');
  await expect.poll(() => textOf(page)).toMatch(/^\*\n/);
});

test('a fix is still there after a restart', async () => {
  const page = await openEditor();
  await replaceText(page, 'letters.example\n\nCSS\nbody { outline: 3px solid red }');
  await page.click('.button--apply');
  // Settings are stored a second after their last change.
  await setTheme({ brightness: 101 });
  const readStored = async () => {
    const { dev_inversion_fixes: text } = await browser.storage.local.get('dev_inversion_fixes');
    const { theme } = await browser.storage.sync.get('theme');
    return [typeof text, (theme as Partial<ThemeRecord> | undefined)?.brightness];
  };
  await expect.poll(() => page.evaluate(readStored)).toEqual(['string', 101]);
  await page.evaluate(async () => (await browser.runtime.getBackgroundPage())!.location.reload());
  const site = await openPage('https://letters.example/');
  await expect.poll(() => styleOf(site, 'body', 'outline-style')).toBe('solid');
});

test('scroll and caret stay with a fix that is sorted in', async () => {
  const page = await openEditor();
  const getFixes = (from: number) =>
    Array.from({ length: 50 }, (_, i) => `${from + i}.example\n\nINVERT\n.a\n`).join('\n===\n\n');
  await replaceText(page, `${getFixes(150)}\n===\n\n${getFixes(100)}`);
  const readCaret = () =>
    page.$eval('.editor', (element) => {
      const area = element as HTMLTextAreaElement;
      const linesBefore = area.value.slice(0, area.selectionEnd).split('\n');
      const site = linesBefore.findLast((line) => line.endsWith('.example'));
      const line = linesBefore.length * parseFloat(getComputedStyle(area).lineHeight);
      const isInView = line > area.scrollTop && line < area.scrollTop + area.clientHeight;
      return { site, isInView };
    });
  const end = { site: '149.example', isInView: true };
  // The browser scrolls to what is typed when it draws next.
  await expect.poll(readCaret).toEqual(end);
  await page.click('.button--apply');
  await expect.poll(() => textOf(page)).toMatch(/^100/);
  expect(await readCaret()).toEqual(end);
});

test('what is typed outlives other changes and failures', async () => {
  const page = await openEditor();
  const storedText = await textOf(page);
  const faults = [
    ['a.example', 'There is no fix in this text. It needs a site and a command, such as INVERT.'],
    ['INVERT\n.a', 'A fix has no site above its first command.'],
    ['a.example\n\nCSS\n.a {', 'The CSS for a.example lacks a closing brace.'],
  ] as const;
  for (const [text, message] of faults) {
    await replaceText(page, text);
    await page.click('.button--apply');
    await expect.poll(() => errorOf(page)).toBe(message);
  }
  expect(await auditPage(page)).toEqual([]);
  const { data } = (await askBackground({ type: 'ui-bg-get-devtools-data' })) as Answer;
  expect(data.filter).toBe(storedText);
  await redraw(page);
  expect(await textOf(page)).toBe('a.example\n\nCSS\n.a {');
});

test('Tab indents, which can be undone, and after Escape leaves the text', async () => {
  const page = await openEditor();
  await replaceText(page, 'abcde');
  await page.$eval('.editor', (area) => (area as HTMLTextAreaElement).setSelectionRange(1, 4));
  await page.keyboard.press('Tab');
  expect(await textOf(page)).toBe('a    e');
  await page.keyboard.type('|');
  expect(await textOf(page)).toBe('a    |e');
  await page.evaluate(() => {
    document.execCommand('undo');
    document.execCommand('undo');
  });
  expect(await textOf(page)).toBe('abcde');

  await page.keyboard.press('Escape');
  await page.keyboard.press('Tab');
  expect(await page.$('button:focus ::-p-text(Reset changes)')).toBeTruthy();
  expect(await textOf(page)).toBe('abcde');
});

test('fixes of single sites are made, changed and deleted', async () => {
  const page = await openEditor();
  await page.click('[role=tab] ::-p-text(Per Site Editor)');
  for (const text of ['CNN', '===']) {
    await search(page, text);
    await page.click('.config-editor-per-site__add-fix__button');
    expect(await sitesOf(page)).toEqual([]);
  }
  await search(page, 'new.example ');
  await page.click('.config-editor-per-site__add-fix__button');
  expect(await textOf(page)).toMatch(/^new\.example\n\nINVERT\n/);

  await replaceText(page, 'new.example\n*.new.example\n\nINVERT\n.logo');
  await page.click('.button--apply');
  await expect.poll(() => sitesOf(page)).toEqual(['new.example *.new.example']);
  await expect.poll(() => textOf(page)).toBe('new.example\n*.new.example\n\nINVERT\n.logo\n');

  await replaceText(page, 'new.example\n\nINVRET\n.logo');
  await page.click('.button--apply');
  await expect.poll(() => errorOf(page)).toContain('no fix');
  await openSite(page, 'wikipedia');
  expect(await errorOf(page)).toBe('');
  expect(await textOf(page)).toContain('wikipedia.org');

  await openSite(page, 'new.example');
  await confirm(page, 'Delete');
  await expect.poll(() => sitesOf(page)).toEqual([]);
  expect(await page.$('.editor')).toBeNull();
});

test('a new static theme that nobody has filled in lets others be stored', async () => {
  await setTheme({ engine: 'staticTheme' });
  const page = await openEditor();
  await page.click('[role=tab] ::-p-text(Per Site Editor)');
  for (const site of ['empty.example', 'new.example']) {
    await search(page, site);
    await page.click('.config-editor-per-site__add-fix__button');
  }
  await replaceText(page, 'new.example\n\nNEUTRAL BG\n.box');
  await page.click('.button--apply');
  await expect.poll(() => textOf(page)).toBe('new.example\n\nNEUTRAL BG\n.box\n');
  expect(await errorOf(page)).toBe('');
});

test('a fix that is being edited stays when another page takes it away', async () => {
  const page = await openEditor();
  await page.click('[role=tab] ::-p-text(Per Site Editor)');
  await search(page, 'new.example');
  await page.click('.config-editor-per-site__add-fix__button');
  await expect.poll(() => sitesOf(page)).toEqual(['new.example']);
  await replaceText(page, 'new.example\n\nINVERT\n.logo');
  await askBackground({ type: 'ui-bg-reset-dev-fixes', data: { type: 'filter' } });
  await redraw(page);
  expect(await sitesOf(page)).toEqual(['new.example']);
  await page.click('.button--apply');
  await expect.poll(() => textOf(page)).toBe('new.example\n\nINVERT\n.logo\n');

  await confirm(page, 'Reset changes');
  await expect.poll(() => page.$('.editor')).toBeNull();
});

test('what is typed for a site is there until it is applied, also after a reload', async () => {
  await setTheme({ engine: 'staticTheme' });
  const page = await openEditor();
  await page.click('[role=tab] ::-p-text(Per Site Editor)');
  await search(page, 'new.example');
  await page.click('.config-editor-per-site__add-fix__button');
  const draft = 'new.example\nNEUTRAL BG\n.box';
  await replaceText(page, draft);
  for (const leave of [
    () => page.click('.config-editor-per-site__url'),
    () => page.click('[role=tab] ::-p-text(Full Editor)'),
    () => page.click('[role=tab] ::-p-text(Detector Hints Editor)'),
    () => reloadExtensionPage(page),
  ]) {
    await leave();
    await page.click('[role=tab] ::-p-text(Static Theme Editor)');
    await openSite(page, 'new.example');
    expect(await textOf(page)).toBe(draft);
  }
  await page.click('.button--apply');
  await expect.poll(() => textOf(page)).toBe('new.example\n\nNEUTRAL BG\n.box\n');
  expect(await page.evaluate(() => localStorage.length)).toBe(0);
});

test('what the background does not take stays, also for other sites', async () => {
  const page = await openEditor();
  await openSite(page, 'wikipedia');
  const draft = `other.example\n${await textOf(page)}.typed`;
  await replaceText(page, draft);
  await page.evaluate(() => {
    browser.runtime.connect = () => {
      throw new Error('On purpose');
    };
  });
  await page.click('.button--apply');
  await expect.poll(() => errorOf(page)).toBe('On purpose');
  expect(await textOf(page)).toBe(draft);
  await reloadExtensionPage(page);
  await openSite(page, 'wikipedia');
  expect(await textOf(page)).toBe(draft);
});

test('what is applied for a site outlives older drafts', async () => {
  const page = await openEditor();
  const apply = async (text: string) => {
    await replaceText(page, text);
    await page.click('.button--apply');
    await expect.poll(() => textOf(page)).toBe(text);
  };
  const getFix = (letter: string, selector = '.first') =>
    `${letter}.example\n\nINVERT\n${selector}\n`;
  await apply([getFix('a'), getFix('b')].join(separator));

  await replaceText(page, [getFix('a'), getFix('b'), getFix('c')].join(separator));
  await openSite(page, 'a.example');
  await apply(getFix('a', '.second'));
  await openSite(page, 'b.example');
  await replaceText(page, getFix('b', '.draft'));

  await page.click('[role=tab] ::-p-text(Full Editor)');
  await page.click('.button--apply');
  const fixes = [getFix('a', '.second'), getFix('b'), getFix('c')];
  await expect.poll(() => textOf(page)).toBe(fixes.join(separator));
  await openSite(page, 'b.example');
  expect(await textOf(page)).toBe(getFix('b', '.draft'));

  await page.click('[role=tab] ::-p-text(Full Editor)');
  await apply(getFix('b', '.second'));
  await openSite(page, 'b.example');
  expect(await textOf(page)).toBe(getFix('b', '.second'));
});

test('a phone shows the tab of the engine in use', async () => {
  await setTheme({ engine: 'staticTheme' });
  const page = await openEditor({ phone: true });
  const tab = await page.$('[aria-selected=true] ::-p-text(Static Theme Editor)');
  expect(await tab!.isIntersectingViewport({ threshold: 1 })).toBe(true);
});

test('text and buttons stay in view above an open keyboard', async () => {
  const page = await openEditor({ phone: true });
  await page.setViewport({ width: 412, height: 915 });
  await openSite(page, 'wikipedia');
  expect(await auditPage(page)).toEqual([]);
  await page.focus('.editor');
  await page.setViewport({ width: 412, height: 500 });
  const heights = () =>
    page.evaluate(() => [
      document.querySelector('.editor')!.clientHeight,
      document.querySelector('.button--apply')!.getBoundingClientRect().bottom,
      document.documentElement.scrollWidth,
    ]);
  await expect.poll(async () => (await heights())[1]).toBeLessThan(500);
  const [editor, , width] = await heights();
  expect(editor).toBeGreaterThan(244);
  expect(width).toBe(412);
});

/*
 * Checks what a reader gets on the clipboard after copying a translated chapter, and that the
 * breaks which part the copied lines change nothing in the layout. Both tests serve translations
 * before they open the chapter, press the translate button, and wait for three translations before
 * they look. The copied text is read in the browser's own window, since the clipboard service is
 * out of a page's reach.
 */
import { expect, test } from 'vitest';
import { evaluateInBrowserWindow } from '../harness/session.ts';
import { countTranslations, openChapter, serveTranslations } from './translated-page.ts';

/** Presses "Copy" and gives what other apps would paste. */
async function copy(): Promise<unknown> {
  // The clipboard is emptied first, so that the poll can't take an older text for the result. It
  // looks again every 20 ms, because the text may arrive after the command has returned.
  return evaluateInBrowserWindow(`new Promise((resolve) => {
    const { clipboard } = Services;
    const type = 'text/plain';
    clipboard.emptyClipboard(clipboard.kGlobalClipboard);
    goDoCommand('cmd_copy');
    const timer = setInterval(() => {
      if (!clipboard.hasDataMatchingFlavors([type], clipboard.kGlobalClipboard)) return;
      clearInterval(timer);
      const content = Cc['@mozilla.org/widget/transferable;1'].createInstance(Ci.nsITransferable);
      content.init(null);
      content.addDataFlavor(type);
      const { currentWindowContext } = browsingContext;
      clipboard.getData(content, clipboard.kGlobalClipboard, currentWindowContext);
      const data = {};
      content.getTransferData(type, data);
      resolve(data.value.QueryInterface(Ci.nsISupportsString).data);
    }, 20);
  })`);
}

const skin = `<style>
  #workskin p { display: inline-block; }
  #workskin br { position: relative; display: block; margin-top: 3em; content: ''; }
</style>`;

// "Two" and "Three" share a paragraph but are translated apart, hence three translations for two
// paragraphs. The empty string is the blank line between the paragraphs.
test.each([
  { display: 'bilingual', lines: ['One Map', '译One', '', 'Two', '译Two', 'Three', '译Three'] },
  { display: 'translation_only', lines: ['译One Map', '', '译Two', '译Three'] },
])('lines stay lines when they are copied from the $display display', async (row) => {
  serveTranslations();
  const page = await openChapter(`${skin}<p>One <img id="map" alt="Map"></p><p>Two<br>Three</p>`, {
    translation_display_mode: row.display,
  });
  const button = await page.waitForSelector('.translate-me-ao3-button');
  await button!.click();
  await expect.poll(() => countTranslations(page)).toBe(3);
  await page.evaluate(() => {
    const range = new Range();
    const paragraphs = document.querySelectorAll('[role="article"] p');
    range.setStartBefore(paragraphs[0]!);
    range.setEndAfter(paragraphs[1]!);
    getSelection()!.removeAllRanges();
    getSelection()!.addRange(range);
  });
  const text = String(await copy()).replaceAll('【DeepSeek 译】', '译');
  expect(text.trim().split('\n')).toEqual(row.lines);
});

test('the break before a translation takes no room', async () => {
  serveTranslations();
  const page = await openChapter(
    `${skin}<p>Berth</p><p><b>Cove<br></b></p><p>Dock <b style="display: block">side</b></p>`,
  );
  const button = await page.waitForSelector('.translate-me-ao3-button');
  await button!.click();
  await expect.poll(() => countTranslations(page)).toBe(3);
  const getHeights = () =>
    page.$$eval('[role="article"] p', (parts) => parts.map(({ clientHeight }) => clientHeight));
  const heights = await getHeights();
  // The first heights must be taken before the breaks go: the page is its own measure, with and
  // without them.
  await page.$$eval('.ao3-line-start', (breaks) => breaks.forEach((part) => part.remove()));
  expect(heights).toEqual(await getHeights());
});

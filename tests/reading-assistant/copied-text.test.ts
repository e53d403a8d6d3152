import { expect, test } from 'vitest';
import { evaluateInBrowserWindow } from '../harness/session.ts';
import { countTranslations, openChapter, serveTranslations } from './translated-page.ts';

/** Presses "Copy" and gives what other apps would paste. */
async function copy(): Promise<unknown> {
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

test.each([
  { display: 'bilingual', lines: ['One', '译One', '', 'Two', '译Two', 'Three', '译Three'] },
  { display: 'translation_only', lines: ['译One', '', '译Two', '译Three'] },
])('lines stay lines when they are copied from the $display display', async (row) => {
  serveTranslations();
  const page = await openChapter('<p>One</p><p>Two<br>Three</p>', {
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

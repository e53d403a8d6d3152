import type { Page } from 'puppeteer-core';
import { expect, test } from 'vitest';
import { evaluateInBackground } from '../harness/index.ts';
import { fillDisk, longText, replaceStorage } from './extension-storage.ts';
import { inLayer, tapOn } from './panel-page.ts';
import { openPanel, openSettings } from './settings-page.ts';

const listing = 'archiveofourown.org/tags/The%20Lantern%20Coast%20(TV)/works';
const settings = {
  ao3_glossary_last_action: 'data_sync',
  panel_has_been_opened_once: true,
  to_lang: 'ja',
  deepseek_ai_keys_string: 'first key, second key',
  ao3_blocker_tags_black: "'Major Character Death'",
  ao3_fab_position: { x: 12, y: 34 },
  show_status_light: false,
};

const readStore = () => evaluateInBackground('yarrowen', () => browser.storage.local.get());

declare const saved: { name: string; text: string } | undefined;

/** Gives what the page would save. */
async function exportFile(page: Page) {
  await page.evaluate(() => {
    let blob: Blob;
    URL.createObjectURL = (file) => {
      blob = file as Blob;
      return '#';
    };
    document.addEventListener('click', (event) => {
      const { download: name } = event.target as HTMLAnchorElement;
      if (!name) return;
      event.preventDefault();
      void blob.text().then((text) => Object.assign(window, { saved: { name, text } }));
    });
  });
  await tapOn(page, '#btn-export-data');
  await tapOn(page, '#ao3-data-selection-modal .confirm');
  await page.waitForFunction(() => 'saved' in window);
  return page.evaluate(() => saved!);
}

/** Answers the file chooser, which no test can open. */
async function importFile(page: Page, text: string): Promise<void> {
  await page.evaluate((content) => {
    HTMLInputElement.prototype.click = function () {
      const transfer = new DataTransfer();
      transfer.items.add(new File([content], 'backup.json'));
      this.files = transfer.files;
      this.dispatchEvent(new Event('change'));
    };
  }, text);
  await tapOn(page, '#btn-import-data');
}

test.each(['merge', 'overwrite'])('settings move to another phone, by %s', async (mode) => {
  const page = await openSettings(settings, listing);
  const { name, text } = await exportFile(page);
  expect(name).toMatch(/^Yarrowen-Config-\d{4}-\d\d-\d\d_\d\d-\d\d-\d\d\.json$/);

  await replaceStorage({ ao3_glossary_last_action: 'data_sync' });
  await page.reload();
  await openPanel(page);
  await importFile(page, text);
  await tapOn(page, `#ao3-data-selection-modal .${mode}`);
  await page.waitForSelector('#yarrowen-notices >>> ::-p-text(导入完成)');
  // In force at once, and after the next start.
  await page.waitForSelector('.ao3-blocker-work');
  expect(await page.$(inLayer('.hide-status-light'))).not.toBeNull();
  expect(await readStore()).toMatchObject(settings);
  await page.reload();
  await page.waitForSelector('.ao3-blocker-work');
});

test('a file that is cut off says so', async () => {
  const page = await openSettings(settings, listing);
  await importFile(page, '{"metadata": {"exportFormat');
  await page.waitForSelector('#yarrowen-notices >>> ::-p-text(导入失败)');
  expect(await page.$(inLayer('#ao3-data-selection-modal'))).toBeNull();
  expect(await readStore()).toMatchObject(settings);
});

test('a file for which there is no room says so, and only once', async () => {
  await fillDisk();
  const page = await openSettings({ ao3_glossary_last_action: 'data_sync' });
  const postReplaceRules = [1, 2].map((id) => ({ id: `${id}`, name: '默认', content: longText }));
  const data = { staticKeys: { to_lang: 'ja' }, postReplace: { postReplaceRules } };
  await importFile(page, JSON.stringify({ data }));
  await tapOn(page, '#ao3-data-selection-modal .merge');
  await page.waitForSelector('#yarrowen-notices >>> ::-p-text(更改未能保存)');
  // By then a complete import would have said so.
  await new Promise((resolve) => setTimeout(resolve, 1000));
  const notices = await page.$$eval('#yarrowen-notices >>> [role="status"] > div', (all) =>
    all.map(({ textContent }) => textContent),
  );
  expect(notices).toEqual([expect.stringContaining('更改未能保存')]);
});

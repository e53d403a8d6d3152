import type { Page } from 'puppeteer-core';
import { beforeAll, expect, test } from 'vitest';
import { evaluateInBackground, openPage } from '../../harness/index.ts';
import { openModulePage } from './module-page.ts';

declare const module: typeof import('../../../extensions/dark-theme/ui/connector.ts');

declare global {
  var connector: InstanceType<typeof module.Connector>;
  var heard: string[];
}

async function openConnectedPage(): Promise<Page> {
  const page = await openModulePage('connector.ts');
  await page.evaluate(() => {
    globalThis.connector = new module.Connector();
  });
  return page;
}

let page: Page;

beforeAll(async () => {
  page = await openConnectedPage();
});

test('a page hears of changes that another page has made, until it disconnects', async () => {
  const hear = () => page.evaluate(() => heard);
  await page.evaluate(() => {
    globalThis.heard = [];
    const hearAs = (name: string) =>
      connector.subscribeToChanges(({ settings }) => {
        heard.push(`${name} ${settings.theme.brightness}`);
      });
    hearAs('first');
    hearAs('second');
  });
  const other = await openConnectedPage();
  await other.evaluate(() => connector.setTheme({ brightness: 60 }));
  await expect.poll(hear).toEqual(['first 60', 'second 60']);

  await page.evaluate(() => connector.disconnect());
  await other.evaluate(() => connector.setTheme({ brightness: 70 }));
  const brightness = () => other.evaluate(async () => (await connector.getData()).settings.theme);
  await expect.poll(brightness).toMatchObject({ brightness: 70 });
  expect(await hear()).toHaveLength(2);
});

test('a page takes no changes from a website', async () => {
  const website = await openPage('lighthouse.example');
  await page.evaluate(() => {
    globalThis.heard = [];
    connector.subscribeToChanges((data) => heard.push(typeof data === 'string' ? data : 'record'));
  });
  await evaluateInBackground(
    'noctilumen',
    async (url) => {
      const [tab] = await browser.tabs.query({ url });
      const code = `browser.runtime.sendMessage({ type: 'bg-ui-changes', data: 'forged' })`;
      await browser.tabs.executeScript(tab!.id!, { code }).catch(() => {});
    },
    website.url(),
  );
  await page.evaluate(() => connector.setTheme({ contrast: 90 }));
  await expect.poll(() => page.evaluate(() => heard)).toEqual(['record']);
  await page.evaluate(() => connector.disconnect());
});

test('a developer text is applied, or refused with the reason', async () => {
  const result = await page.evaluate(async () => {
    await connector.applyDevFixes('filter', '*\n\nINVERT\n.new-icon');
    const { filter } = await connector.getDevToolsData();
    connector.resetDevFixes('filter');
    const failure = await connector.applyDevFixes('other' as 'filter', '').catch(String);
    return { filter, failure };
  });
  expect(result.filter).toContain('.new-icon');
  expect(result.failure).toContain('Unknown type');
});

test('a refused shortcut leaves the one in force', async () => {
  const set = (shortcut: string) =>
    page.evaluate((keys) => connector.setShortcut('toggle', keys), shortcut);
  expect(await set('Alt+Shift+Y')).toBe('Alt+Shift+Y');
  expect(await set('nonsense')).toBe('Alt+Shift+Y');
  expect(await set('Alt+Shift+D')).toBe('Alt+Shift+D');
});

test('a request fails when the background goes away without an answer', async () => {
  const failure = page.evaluate(async () => {
    const port = browser.runtime.connect({ name: 'unanswered' });
    const { connect } = browser.runtime;
    browser.runtime.connect = () => port;
    const request = connector.getData();
    browser.runtime.connect = connect;
    const background = await browser.runtime.getBackgroundPage();
    background!.location.reload();
    await request;
  });
  await expect(failure).rejects.toThrow('did not answer');
});

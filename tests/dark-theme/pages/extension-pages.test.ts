import { expect, test } from 'vitest';
import { evaluateInBackground } from '../../harness/index.ts';
import { openModulePage } from './module-page.ts';

declare const module: typeof import('../../../extensions/dark-theme/ui/services/extension-pages.ts');

test.each([
  { name: 'options', windowType: 'normal' },
  { name: 'devtools', windowType: 'popup' },
] as const)('$name opens once, in a $windowType window', async ({ name, windowType }) => {
  const findWindows = () =>
    evaluateInBackground(
      'noctilumen',
      async (pageName) => {
        const url = browser.runtime.getURL(`/ui/${pageName}/index.html`);
        // The browser opens no other page while a window is still on its way.
        const tabs = await browser.tabs.query({ url, status: 'complete' });
        const windows = tabs.map(({ windowId }) => browser.windows.get(windowId!));
        return (await Promise.all(windows)).map(({ type }) => type);
      },
      name,
    );
  expect(await findWindows()).toEqual([]);
  for (let i = 0; i < 2; i++) {
    const page = await openModulePage('services/extension-pages.ts');
    const isClosing = await page.evaluate(async (pageName) => {
      let isAsked = false;
      // The browser closes only pages that it has opened itself.
      window.close = () => void (isAsked = true);
      await module.openExtensionPage(pageName);
      return isAsked;
    }, name);
    expect(isClosing).toBe(true);
    await expect.poll(findWindows).toEqual([windowType]);
  }
  await evaluateInBackground(
    'noctilumen',
    async (pageName) => {
      const url = browser.runtime.getURL(`/ui/${pageName}/index.html`);
      const tabs = await browser.tabs.query({ url });
      await browser.tabs.remove(tabs.map(({ id }) => id!));
    },
    name,
  );
});

test('a page that is open in another window comes to the front', async () => {
  const page = await openModulePage('services/extension-pages.ts');
  const otherId = await page.evaluate(async () => {
    window.close = () => {};
    const { id } = await browser.windows.getCurrent();
    const other = await browser.windows.create({ url: '/ui/options/index.html' });
    await browser.tabs.create({ windowId: other.id! });
    await browser.windows.update(id!, { focused: true });
    return other.id!;
  });
  const isInFront = () =>
    page.evaluate(async (id) => {
      const url = browser.runtime.getURL('/ui/options/index.html');
      const [tab] = await browser.tabs.query({ url });
      return tab && tab.active && (await browser.windows.get(id)).focused;
    }, otherId);
  await expect.poll(isInFront).toBe(false);
  await page.evaluate(() => module.openExtensionPage('options'));
  await expect.poll(isInFront).toBe(true);
  await page.evaluate((id) => browser.windows.remove(id), otherId);
});

import type { Page } from 'puppeteer-core';
import { expect, test } from 'vitest';
import { answer, evaluateInBackground, openPage } from '../harness/index.ts';
import { changeSettings, switchExtension } from './ask-background.ts';

/** Says of each frame of the tab whether it has what shows themes. */
async function findThemingScripts(): Promise<boolean[]> {
  const types = await evaluateInBackground('noctilumen', async () => {
    const [tab] = await browser.tabs.query({ url: '*://frames.example/*' });
    return browser.scripting.executeScript({
      target: { tabId: tab!.id!, allFrames: true },
      func: () => 'noctilumenTheming' in globalThis,
    });
  });
  return types.map(({ result }) => result as boolean);
}

const isThemed = (page: Page) =>
  Promise.all(
    page
      .frames()
      .map((frame) =>
        frame.$eval('p', (text) => getComputedStyle(text).color !== 'rgb(51, 51, 51)'),
      ),
  );

const everywhere = (value: boolean) => Array<boolean>(6).fill(value);

function openFrames(): Promise<Page> {
  const inner = '<p style="color: #333">Inner';
  answer('frames.example/inner', { body: inner });
  answer('frames.example/', {
    body: `<p style="color: #333">Text<iframe src="/inner"></iframe>
      <iframe srcdoc='${inner}'></iframe><iframe sandbox srcdoc='${inner}'></iframe>
      <iframe src='data:text/html,${encodeURIComponent(inner)}'></iframe>
      <iframe id="blob"></iframe><script>
        const page = new Blob([\`${inner}\`], { type: 'text/html' });
        document.querySelector('#blob').src = URL.createObjectURL(page);
      </script>`,
  });
  return openPage('frames.example');
}

test('a page that is open when themes are switched on gets what shows them', async () => {
  await switchExtension(false);
  const page = await openFrames();
  expect(await findThemingScripts()).toEqual(everywhere(false));
  await switchExtension(true);
  await expect.poll(() => isThemed(page)).toEqual(everywhere(true));
  await switchExtension(false);
  await expect.poll(() => isThemed(page)).toEqual(everywhere(false));
  await page.reload();
  expect(await findThemingScripts()).toEqual(everywhere(false));
  await switchExtension(true);
});

test('while themes are switched on the browser brings it to frames of every kind', async () => {
  // Without a theme for the page, nobody else does.
  await changeSettings({ disabledFor: ['frames.example'] });
  await openFrames();
  expect(await findThemingScripts()).toEqual(everywhere(true));
});

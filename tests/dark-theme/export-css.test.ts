/*
 * Themes a page, asks its tab from the extension's background for the theme as CSS, and checks the
 * order of the sections and two details in them. The page must be themed before the request, icon
 * included, or the export could show an earlier state.
 */
import { expect, test } from 'vitest';
import { answer, evaluateInBackground, openPage, styleOf } from '../harness/index.ts';
import { lightness } from './lightness.ts';

test('the theme of a page is exported as one style sheet', async () => {
  answer('cdn.example/icon.svg', {
    body: '<svg xmlns="http://www.w3.org/2000/svg" width="20" height="20"><path d="M0 0h9v9z"/></svg>',
  });
  const style = `body { background: #fff } .box { color: #333; width: 10px }
    p { background: url(https://cdn.example/icon.svg) }`;
  answer('plain.example/', { body: `<!doctype html><style>${style}</style><p>Text` });
  const page = await openPage('plain.example');
  await expect.poll(() => lightness(page)).toBeLessThan(60);
  // In the page the icon is drawn from an element, a reference that means nothing in another
  // document, so the export has to name the address instead.
  await expect.poll(() => styleOf(page, 'p', 'background-image')).toContain('-moz-element');

  const css = await evaluateInBackground('noctilumen', async () => {
    const [tab] = await browser.tabs.query({ url: '*://plain.example/*' });
    // The listener is set before the request goes out, so the answer cannot be missed.
    const response = new Promise<string>((resolve) => {
      browser.runtime.onMessage.addListener((message: { type: string; data: string }) => {
        if (message.type === 'cs-ui-export-css-response') resolve(message.data);
      });
    });
    await browser.tabs.sendMessage(tab!.id!, { type: 'ui-cs-export-css' });
    return response;
  });
  expect(css).toMatch(/^\/\*\n[^]+\/\*! Noctilumen generated CSS/);
  expect(css.match(/(?<=\/\* ).+ Style(?= \*\/)|Modified CSS/g)).toEqual([
    'User-Agent Style',
    'Invert Style',
    'Variables Style',
    'Modified CSS',
    'Override Style',
  ]);
  // Nobody paints where it is used.
  expect(css).toContain('url("https://cdn.example/icon.svg")');
  // Only the colour is left of this rule, since the width has nothing to do with the theme.
  expect(css).toMatch(/\.box \{\s*color: var\(--noctilumen-text-333333, #\w+\);\s*\}/);
});

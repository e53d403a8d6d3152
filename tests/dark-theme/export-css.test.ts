import { expect, test } from 'vitest';
import { answer, evaluateInBackground, openPage } from '../harness/index.ts';
import { lightness } from './lightness.ts';

test('the theme of a page is exported as one style sheet', async () => {
  const style = 'body { background: #fff } .box { color: #333; width: 10px }';
  answer('plain.example/', { body: `<!doctype html><style>${style}</style><p>Text` });
  const page = await openPage('plain.example');
  await expect.poll(() => lightness(page)).toBeLessThan(60);

  const css = await evaluateInBackground('noctilumen', async () => {
    const [tab] = await browser.tabs.query({ url: '*://plain.example/*' });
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
  expect(css).toMatch(/\.box \{\s*color: var\(--noctilumen-text-333333, #\w+\);\s*\}/);
});

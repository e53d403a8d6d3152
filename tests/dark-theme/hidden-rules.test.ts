import { expect, test } from 'vitest';
import { answer, openPage } from '../harness/index.ts';
import { setTheme } from './ask-background.ts';

test('a page that must not fail on the rules of foreign styles finds none in ours', async () => {
  await setTheme({ engine: 'cssFilter' });
  answer('teams.live.com/', { body: '<style id="page">p { color: #333 }</style><p>Text' });
  const page = await openPage('teams.live.com');
  await page.waitForSelector('#noctilumen-style');
  // On other pages the browser throws.
  const countRules = (selector: string) =>
    page.$eval(selector, (style) => (style as HTMLStyleElement).sheet!.cssRules.length);
  expect(await countRules('#page')).toBe(1);
  expect(await countRules('#noctilumen-style')).toBe(0);
});

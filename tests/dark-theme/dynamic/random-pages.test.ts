/*
 * Plays the same seeds in an untouched page and in a themed one, and derives the expected colours
 * of the second from those of the first. Both run the same module, so their elements come in the
 * same order and can be compared by index. Each seed starts from a reset page.
 */
import { expect, test } from 'vitest';
import { answer, loadModule, openPage } from '../../harness/index.ts';
import { openLivePage } from './live-page.ts';
import { normalize, themed } from './themed-page.ts';

declare const module: typeof import('./random-page.ts');

const roles = ['text', 'background', 'border'] as const;

test.each([
  ["style-src 'unsafe-inline'", 20],
  // Our own style elements may not show there.
  ["style-src-elem 'nonce-own'", 10],
])('random styles under "%s" are themed through random changes', async (policy, count) => {
  answer('untouched.example/', { body: '<!doctype html><body>' });
  const untouchedPage = await openPage('untouched.example');
  const page = await openLivePage('<body>', { 'content-security-policy': policy });
  const pages = [untouchedPage, page];
  for (const one of pages) await loadModule(one, 'tests/dark-theme/dynamic/random-page.ts');
  for (let seed = 1; seed <= count; seed++) {
    await Promise.all(pages.map((one) => one.evaluate((n) => module.play(n), seed)));
    const colors = await untouchedPage.evaluate(() => module.readColors());
    // The index of a colour picks its role, in the order in which readColors returns them. Full
    // transparency is expected to stay.
    const expected = colors.map((own) =>
      own.map((color, i) => (color === 'rgba(0, 0, 0, 0)' ? color : themed(roles[i]!, color))),
    );
    const read = async () => {
      const ownColors = await page.evaluate(() => module.readColors());
      // Comes after the reading, so its effect shows in the next poll.
      await page.evaluate(() => module.changeHidingStyles());
      return ownColors.map((own) => own.map(normalize));
    };
    await expect.poll(read, { message: `seed ${seed}` }).toEqual(expected);
  }
});

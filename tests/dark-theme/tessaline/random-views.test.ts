import { expect, test } from 'vitest';
import { loadModule, openPage } from '../../harness/index.ts';

declare const module: typeof import('./random-views.ts');

test('whatever was drawn before, a view looks as if drawn for the first time', async () => {
  const page = await openPage('untouched.example');
  await loadModule(page, 'tests/dark-theme/tessaline/random-views.ts');
  const wrong = await page.evaluate(() => {
    for (let seed = 1; seed <= 200; seed++) {
      const found = module.findWrongView(seed, 20);
      if (found) return { seed, ...found };
    }
    return null;
  });
  expect(wrong).toBeNull();
});

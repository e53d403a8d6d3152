import { expect, test } from 'vitest';
import { openLibraryPage, type Library } from './library-page.ts';

declare const module: Library;

test('a form shows the given values, but for what is being typed', async () => {
  const page = await openLibraryPage();
  const draw = (value: string) =>
    page.evaluate((text) => {
      const { m, render, withForms } = module;
      // Redrawn by the same component each time.
      const forms = globalThis as { Form?: ReturnType<typeof withForms<{ value: string }>> };
      forms.Form ??= withForms((props: { value: string }) => m('input', props));
      render(document.body, [m(forms.Form, { value: text }), m('button')]);
    }, value);
  const shown = () => page.$eval('input', (input) => input.value);

  await draw('first');
  await page.focus('input');
  await draw('second');
  expect(await shown()).toBe('second');

  await page.keyboard.type(' typed');
  await draw('third');
  expect(await shown()).toBe('second typed');

  await page.focus('button');
  await draw('fourth');
  expect(await shown()).toBe('fourth');
});

import { expect, test } from 'vitest';
import { evaluateInBackground, openPage, withoutExtensions } from '../../harness/index.ts';
import { afterUse, evaluateInBrowserWindow } from '../../harness/session.ts';
import { openPopup } from './open-popup.ts';

/** Extensions read their catalogue when they start. */
async function setBrowserLanguage(language: string): Promise<void> {
  await withoutExtensions(() =>
    evaluateInBrowserWindow(`{
      Services.locale.availableLocales = ['en-US', '${language}'];
      Services.locale.requestedLocales = ['${language}'];
    }`),
  );
}

test('the popup runs from right to left where its language does', async () => {
  afterUse(() => setBrowserLanguage('en-US'));
  await setBrowserLanguage('ar');
  await openPage('lighthouse.example');
  const popup = await openPopup();
  const placeOf = (selector: string) =>
    popup.$eval(selector, (element) => element.getBoundingClientRect().x);
  expect(await placeOf('.header__site-toggle')).toBeGreaterThan(
    await placeOf('.header__app-toggle'),
  );
  expect(await popup.$(':root[lang=ar]')).not.toBeNull();
  // The extensions are installed twice.
});

test.each([
  { language: 'nb-NO', off: 'Av' },
  { language: 'nn-NO', off: 'Av' },
  { language: 'tl', off: 'Naka-off' },
])('a browser in $language shows $off', async ({ language, off }) => {
  afterUse(() => setBrowserLanguage('en-US'));
  await setBrowserLanguage(language);
  const getOff = () => browser.i18n.getMessage('off');
  expect(await evaluateInBackground('noctilumen', getOff)).toBe(off);
});

import { expect, test } from 'vitest';
import {
  answer,
  evaluateInBackground,
  loadModule,
  openPage,
  requestsTo,
  setSystemColorScheme,
  styleOf,
} from './harness/index.ts';
import { auditPage } from './harness/audit.ts';

declare const module: typeof import('../extensions/dark-theme/shared/platform.ts');

test('the reading site stands at its own address, for guests and for readers', async () => {
  const guest = await openPage('https://archiveofourown.org/');
  expect(await guest.$('body.logged-in')).toBeNull();
  const reader = await openPage('https://archiveofourown.org/', { loggedIn: true });
  expect(await reader.$('body.logged-in')).not.toBeNull();
});

test('any host answers as a test says', async () => {
  answer('untouched.example/news', {
    body: '<style>p { color: red }</style><p>Hi<img src="/a.png?b">',
  });
  const page = await openPage('untouched.example/news');
  expect(await styleOf(page, 'p', 'color')).toBe('rgb(255, 0, 0)');
  expect(await page.$('.noctilumen')).toBeNull();
  expect(requestsTo('untouched.example/a.png').map(({ url }) => url.search)).toEqual(['?b']);
});

test('a phone has a small screen that is touched', async () => {
  const page = await openPage('archiveofourown.org/works', { phone: true });
  await loadModule(page, 'extensions/dark-theme/shared/platform.ts');
  const facts = () => [
    innerWidth,
    matchMedia('(pointer: coarse)').matches,
    'ontouchstart' in window,
  ];
  expect(await page.evaluate(facts)).toEqual([412, true, true]);
  expect(await page.evaluate(() => module.isMobile)).toBe(true);
});

test('the system colour scheme can be set', async () => {
  const page = await openPage('archiveofourown.org/works');
  const isDark = () => page.evaluate(() => matchMedia('(prefers-color-scheme: dark)').matches);
  await setSystemColorScheme('dark');
  expect(await isDark()).toBe(true);
  await setSystemColorScheme('light');
  expect(await isDark()).toBe(false);
});

test.each(['noctilumen', 'yarrowen'] as const)('%s is installed', async (extension) => {
  const manifest = await evaluateInBackground(extension, () => browser.runtime.getManifest());
  expect(manifest.name.toLowerCase()).toBe(extension);
});

test('an audit names the faults of a page', async () => {
  answer('untouched.example/', {
    body: '<!doctype html><html lang="en"><title>T</title><main><h1>H</h1><input>',
  });
  const faults = await auditPage(await openPage('untouched.example'));
  expect(faults).toEqual([expect.stringMatching(/^label: input /)]);
});

/*
 * Checks the static engine by the lightness of the drawn page, with the engine chosen once for
 * both tests.
 */
import { beforeAll, expect, test } from 'vitest';
import { answer, openPage } from '../harness/index.ts';
import { evaluateInBrowserWindow } from '../harness/session.ts';
import { setTheme } from './ask-background.ts';
import { lightness } from './lightness.ts';

beforeAll(() => setTheme({ engine: 'staticTheme' }));

test('colours that a site marks as important are darkened too, but not on paper', async () => {
  answer('plain.example/', {
    body: '<style>.light { background: white !important }</style><body class="light"><p>Text',
  });
  const page = await openPage('plain.example');
  await expect.poll(() => lightness(page)).toBeLessThan(60);
  // The override acts on the selected tab, so the page under test must be the one in front. For
  // print the site's own white has to come back, which measures 255.
  await evaluateInBrowserWindow(
    `gBrowser.selectedBrowser.browsingContext.mediumOverride = 'print'`,
  );
  await expect.poll(() => lightness(page)).toBe(255);
});

test("a user's own style sheet is shown as it stands", async () => {
  answer('plain.example/', { body: '<style>body { background: white }</style><p>Text' });
  await setTheme({ stylesheet: 'body { background: rgb(1, 2, 3) }' });
  const page = await openPage('plain.example');
  // The highest channel of `rgb(1, 2, 3)`: the user's colour arrives unaltered.
  await expect.poll(() => lightness(page)).toBe(3);
});

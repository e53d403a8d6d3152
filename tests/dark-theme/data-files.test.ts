/*
 * Runs the extension's loader of site data and its developer tools in a blank extension page,
 * while the test decides what the remote address answers. `load(true)` takes the packaged files,
 * `load(false)` asks for remote copies, and the raw texts then show which source won. `start`
 * opens a new page with a fresh `module`, so calling it again within a test acts as a restart that
 * only stored data outlives.
 */
import type { Page } from 'puppeteer-core';
import { beforeEach, expect, test } from 'vitest';
import { answer, openExtensionPage, requestsTo } from '../harness/index.ts';
import { configFolder, loadReleasedModule } from './released-module.ts';

declare const module: typeof import('./data-file-services.ts');

const remoteFile = `${configFolder}/inversion-fixes.config`;
/**
 * Tells the packaged text from the others: it opens with a line that holds only an asterisk, while
 * blocks from `getBlock` open with a site name.
 */
const packagedText = /^\*\n/;

const getBlock = (site: string) => `${site}\n\nINVERT\n.logo\n`;

let background: Page;

async function start(): Promise<void> {
  background = await openExtensionPage('noctilumen', '/blank-test-page.html');
  await loadReleasedModule(background, 'tests/dark-theme/data-file-services.ts');
  await background.evaluate(() => module.DevTools.init(() => {}));
}

const load = (local: boolean) =>
  background.evaluate((isLocal) => module.ConfigManager.load({ local: isLocal }), local);

const getInversionFixes = () => background.evaluate(() => module.ConfigManager.INVERSION_FIXES_RAW);

beforeEach(async () => {
  answer(remoteFile, { body: getBlock('new.com') });
  await start();
});

test('until a file is loaded the default colour scheme serves', async () => {
  const schemes = () => background.evaluate(() => module.ConfigManager.COLOR_SCHEMES_RAW.dark);
  expect(Object.keys(await schemes())).toEqual(['Default']);
  await load(true);
  expect(Object.keys(await schemes()).length).toBeGreaterThan(5);
});

test('remote copies replace the packaged ones, file by file', async () => {
  await load(false);
  expect(await getInversionFixes()).toBe(getBlock('new.com'));
  // This file has no remote answer set here, so its packaged text stays although the other file
  // was replaced in the same load.
  const fixes = await background.evaluate(() => module.ConfigManager.DYNAMIC_THEME_FIXES_RAW);
  expect(fixes).toMatch(packagedText);
});

test.each([
  { name: 'an error', reply: { status: 500, body: getBlock('new.com') } },
  { name: 'the page of a hotel network', reply: { body: '<html>\n<p>Please log in\n</html>' } },
])('$name in place of a remote copy leaves what there is', async ({ reply }) => {
  // The first round has only the packaged text to keep. The second loads a good copy before the
  // bad reply, and then that copy must stay, not the packaged text.
  answer(remoteFile, reply);
  await load(false);
  expect(await getInversionFixes()).toMatch(packagedText);

  answer(remoteFile, { body: getBlock('new.com') });
  await load(false);
  answer(remoteFile, reply);
  await load(false);
  expect(await getInversionFixes()).toBe(getBlock('new.com'));
});

test('a slow remote copy does not replace what was loaded after it', async () => {
  answer(remoteFile, { body: getBlock('slow.com'), delay: 500 });
  // Both loads start within one call, so their order is certain: the slow one begins first and
  // gets its answer last. Awaiting it at the end makes sure that the late answer has come before
  // the text is checked.
  await background.evaluate(async () => {
    const slowLoad = module.ConfigManager.load({ local: false });
    await module.ConfigManager.load({ local: true });
    await slowLoad;
  });
  expect(await getInversionFixes()).toMatch(packagedText);
});

test("a developer's text outlives reloads and restarts until it is reset", async () => {
  const edited = getBlock('edited.com');
  await background.evaluate((text) => {
    // The blank lines around the text are trimmed on saving; later checks expect the block with
    // its single final line break.
    module.DevTools.applyFixes('filter', `\n${text}\n\n`);
    module.DevTools.applyFixes('detector', 'edited.com\n\nNO DARK THEME\n');
  }, edited);
  await load(false);
  expect(await getInversionFixes()).toBe(edited);

  // A new page knows nothing of the edits in memory, so both texts found below must come from
  // storage.
  await start();
  await load(true);
  expect(await getInversionFixes()).toBe(edited);
  const hints = await background.evaluate(() => module.ConfigManager.DETECTOR_HINTS_RAW);
  expect(hints).toContain('edited.com');

  await background.evaluate(() => module.DevTools.resetFixes('filter'));
  expect(await getInversionFixes()).toMatch(packagedText);
});

test('the developer page gets the texts at hand, and hears of newer ones', async () => {
  answer(remoteFile, { body: getBlock('new.com'), delay: 300 });
  await background.evaluate(() =>
    browser.storage.local.set({ syncSitesFixes: true, syncSettings: false }),
  );
  await load(true);
  // Counted here so that only requests made from now on matter.
  const before = requestsTo(remoteFile).length;
  const texts = await background.evaluate(async () => {
    const { DevTools } = module;
    const getTexts = () =>
      Promise.all([DevTools.getInversionFixesText(), DevTools.getStaticThemesText()]);
    // The promise settles when `init` calls back to say that newer texts have arrived. The remote
    // answer takes 300 ms, so the first read still gets the packaged text.
    const hearing = new Promise<void>((resolve) => void DevTools.init(resolve));
    const [atHand] = await getTexts();
    await hearing;
    const [newer] = await getTexts();
    return { atHand, newer };
  });
  expect(texts).toEqual({
    atHand: expect.stringMatching(packagedText),
    newer: getBlock('new.com'),
  });
  // Two texts are asked for at once, and both again after the news, yet the remote file is fetched
  // a single time.
  expect(requestsTo(remoteFile)).toHaveLength(before + 1);
});

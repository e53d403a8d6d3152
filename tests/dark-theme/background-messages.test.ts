/*
 * Speaks to the background as the extension's own pages and content scripts do, and checks who
 * gets which answer. Requests go over a port that is named after them, other messages are sent
 * once, and news of changes comes back as a broadcast to listening pages. Since the background
 * judges a sender by its address, the tests give a blank extension page the address they need.
 * Pages note what they hear in their title, which the test reads from outside.
 */
import type { Page } from 'puppeteer-core';
import { beforeEach, expect, test } from 'vitest';
import { answer, evaluateInBackground, openExtensionPage, openPage } from '../harness/index.ts';
import {
  askBackground,
  changeSettings,
  getData,
  setTheme,
  startWithSettings,
} from './ask-background.ts';

/**
 * An answer holds either data or an error. Data that is null still means success, with nothing to
 * tell.
 */
interface Answer {
  data?: unknown;
  error?: string;
}

/** Opens a page of the extension that has the address of another one, which may not exist yet. */
async function openPageAt(address: string): Promise<Page> {
  // Changing the address through the history loads nothing, so none of the other page's own
  // scripts run and send requests that would mix with those of the test.
  const page = await openExtensionPage('noctilumen', '/blank-test-page.html');
  await page.evaluate((path) => history.replaceState(null, '', path), address);
  return page;
}

/** Opens a port, and gives the answers that come in a while from the first. */
function askOverPort(page: Page, name: string, data?: unknown): Promise<Answer[]> {
  // Without data nothing is posted, as opening the port is then the whole request. If no answer
  // ever comes, the promise stays open and the test runs into its time limit.
  return page.evaluate(
    async (request, payload) => {
      const port = browser.runtime.connect({ name: request });
      const answers: Answer[] = [];
      // The listener is in place before anything is posted, so no answer can be missed. It goes on
      // collecting after the promise has been resolved by the first one.
      const answered = new Promise((resolve) => {
        port.onMessage.addListener((answer) => resolve(answers.push(answer as Answer)));
      });
      if (payload) port.postMessage({ data: payload });
      await answered;
      // Leaves time for a second answer that shouldn't come. Without it, a list of one would prove
      // nothing.
      await new Promise((resolve) => setTimeout(resolve, 100));
      return answers;
    },
    name,
    data,
  );
}

beforeEach(() => startWithSettings());

test('a port request gets one answer', async () => {
  const answers = await askOverPort(await openPageAt('/ui/popup/index.html'), 'ui-bg-get-data');
  expect(answers).toEqual([{ data: expect.objectContaining({ isEnabled: true }) }]);
});

test('the developer page hears whether its text can be used', async () => {
  const page = await openPageAt('/ui/devtools/index.html');
  const fix = '*\n\nINVERT\n.icon\n';
  const apply = (type: string, text = fix) =>
    askOverPort(page, 'ui-bg-apply-dev-fixes', { type, text });
  expect(await apply('filter')).toEqual([{ data: null }]);
  expect(await apply('unknown')).toEqual([{ error: expect.stringContaining('unknown') }]);
  // Adds a block for a.com whose brace stays open. The error has to name the site, so that the
  // user can find the place.
  expect(await apply('filter', `${fix}\n==\na.com\n\nCSS\np {`)).toEqual([
    { error: 'The CSS for a.com lacks a closing brace.' },
  ]);
  // Of the three texts just the first was accepted. Finding it unchanged shows that the refused
  // ones have not replaced it.
  const [answer] = await askOverPort(page, 'ui-bg-get-devtools-data');
  expect(answer?.data).toMatchObject({ filter: fix });
});

// The second address is that of a real page with a query added, which is enough to make it a
// stranger.
test.each(['/blank-test-page.html', '/ui/options/index.html?from=elsewhere'])(
  '%s can neither read nor change the settings',
  async (address) => {
    const page = await openPageAt(address);
    await page.evaluate(async () => {
      const port = browser.runtime.connect({ name: 'ui-bg-get-data' });
      port.onMessage.addListener(() => {
        document.title = 'answered';
      });
      const message = { type: 'ui-bg-change-settings', data: { enabled: false } };
      // Waiting for this message also gives an answer on the port time to arrive, so the empty
      // title below means something.
      await browser.runtime.sendMessage(message);
    });
    expect((await getData()).settings.enabled).toBe(true);
    expect(await page.title()).toBe('');
  },
);

test('pages hear of changes while one of them wants to', async () => {
  const page = await openPageAt('/ui/stylesheet-editor/index.html');
  await page.evaluate(() => {
    browser.runtime.onMessage.addListener(({ type, data }) => {
      // Adds to the title instead of replacing it, so every change that was heard leaves a trace.
      // The browser drops the leading space on reading: after 92 alone the title is "92", and had
      // 91 been heard too, it would be "91 92".
      if (type === 'bg-ui-changes') document.title += ` ${data.settings.theme.brightness}`;
    });
  });
  const change = async (brightness: number) => {
    await setTheme({ brightness });
    await getData();
  };
  await change(91);
  // Nobody has subscribed yet, and this must not count against the next subscriber. If a counter
  // went to -1 here, the subscription would bring it to 0 and the change to 92 would go unheard.
  await askBackground({ type: 'ui-bg-unsubscribe-from-changes' });
  await askBackground({ type: 'ui-bg-subscribe-to-changes' });
  await change(92);
  await expect.poll(() => page.title()).toBe('92');
  await askBackground({ type: 'ui-bg-unsubscribe-from-changes' });
  await change(93);
  // A second change gives news of the first one time to arrive before the title is checked.
  await change(94);
  expect(await page.title()).toBe('92');
});

test('pages hear of a dark page, and of settings that can not be synchronised', async () => {
  const page = await openPageAt('/ui/options/index.html');
  await page.evaluate(() => {
    browser.runtime.onMessage.addListener(({ type, data }) => {
      if (type !== 'bg-ui-changes') return;
      document.title = `${data.activeTab.isDarkThemeDetected} ${data.settings.syncSettings}`;
    });
  });
  await askBackground({ type: 'ui-bg-subscribe-to-changes' });
  answer('site.example.com/', { body: '<html class="dark"><p>Hello' });
  await openPage('site.example.com/');
  await expect.poll(() => page.title()).toBe('true true');
  // A host name of 150,000 characters exceeds what the browser's synchronised storage takes, which
  // is about 100 KB. The settings then have to report that synchronising is off.
  await changeSettings({ disabledFor: ['a'.repeat(150_000)] });
  await expect.poll(() => page.title()).toBe('true false');
  await askBackground({ type: 'ui-bg-unsubscribe-from-changes' });
});

test('a dismissed highlight stays away', async () => {
  expect((await getData()).uiHighlights).toEqual(['anniversary']);
  await askBackground({ type: 'ui-bg-hide-highlights', data: ['anniversary'] });
  await expect.poll(async () => (await getData()).uiHighlights).toEqual([]);
});

test.each([
  { url: 'https://styles.example.com/a.css', result: { data: 'p { color: red }' } },
  { url: 'https://router.home/a.css', result: { error: expect.stringContaining('Not allowed') } },
])('a page that claims to be the origin of $url gets what any page gets', async (row) => {
  answer(row.url, { body: 'p { color: red }', type: 'text/css' });
  await openPage('site.example.com/');
  const data = { url: row.url, responseType: 'text', origin: new URL(row.url).origin };
  // JSON is also a valid JavaScript expression, so this text can be put straight into the script's
  // code below.
  const request = JSON.stringify({ type: 'cs-bg-fetch', id: 'request', data });
  // The response comes as a message of its own and not as the return value of sendMessage. The
  // script therefore listens first, then sends, and picks the response by its id.
  const response = await evaluateInBackground(
    'noctilumen',
    async (message) => {
      // Runs where the content script does.
      const code = `new Promise((resolve) => {
        browser.runtime.onMessage.addListener((response) => {
          if (response.id === 'request') resolve(response);
        });
        browser.runtime.sendMessage(${message});
      })`;
      const [tab] = await browser.tabs.query({ url: 'https://site.example.com/' });
      // The browser waits for the promise that the code ends in and gives one result per frame.
      // The first belongs to the page itself.
      const [result] = await browser.tabs.executeScript(tab!.id!, { code });
      return result;
    },
    request,
  );
  expect(response).toEqual({ type: 'bg-cs-fetch-response', id: 'request', ...row.result });
});

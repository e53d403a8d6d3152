/*
 * Tests the loader that fetches style sheets and images for pages, running it in a blank extension
 * page against answers given by the tests. The load helper makes a new loader, sends all its
 * requests at once and returns the data or the error of each as text, so deliveries and refusals
 * are checked the same way. Counting the requests that reached a host tells whether something was
 * shared, cached or never sent.
 */
import type { Page } from 'puppeteer-core';
import { beforeEach, expect, test } from 'vitest';
import type { PageRequest } from '../../extensions/dark-theme/background/load-resource.ts';
import { answer, loadModule, openExtensionPage, openPage, requestsTo } from '../harness/index.ts';

declare const module: typeof import('../../extensions/dark-theme/background/file-loader.ts');

let background: Page;

beforeEach(async () => {
  background = await openExtensionPage('noctilumen', '/blank-test-page.html');
  await loadModule(background, 'extensions/dark-theme/background/file-loader.ts');
});

/** What a page of site.example.com gets for each request; all are made at once. */
function load(...requests: Partial<PageRequest>[]): Promise<string[]> {
  const defaults = {
    url: 'https://cdn.example.com/style.css',
    responseType: 'text' as const,
    mimeType: 'text/css',
    origin: 'https://site.example.com',
  };
  return background.evaluate(
    async (all) => {
      // Requests of one call share this loader, while the next call starts with a new one.
      // Whatever two calls have in common must lie outside it, as the browser's cache does.
      const loader = module.createFileLoader();
      const results = await Promise.all(all.map((request) => loader.get(request)));
      // A failed request resolves with an error instead of rejecting, and its text takes the place
      // of the data. An empty text still counts as data.
      return results.map(({ data, error }) => data ?? `${error}`);
    },
    requests.map((request) => ({ ...defaults, ...request })),
  );
}

test('two frames that ask at once share one request', async () => {
  answer('cdn.example.com/style.css', { body: 'p { color: red }' });
  expect(await load({}, {})).toEqual(['p { color: red }', 'p { color: red }']);
  // Two equal texts could also come from two requests, so the count is what proves the sharing.
  expect(requestsTo('cdn.example.com/style.css')).toHaveLength(1);
});

test('an image comes as a data URL', async () => {
  answer('cdn.example.com/a.png', { body: 'image', type: 'image/png' });
  // The undefined type replaces the 'text/css' of the defaults, which would otherwise be expected
  // of an image.
  const image = { url: 'https://cdn.example.com/a.png', mimeType: undefined };
  expect(await load({ ...image, responseType: 'data-url' })).toEqual([
    'data:image/png;base64,aW1hZ2U=',
  ]);
});

test.each([
  {
    name: 'a page instead of a style sheet',
    reply: { status: 404, type: 'text/html' },
    error: 'Mime type mismatch',
  },
  {
    name: 'an error',
    reply: { status: 500, type: 'text/css' },
    error: 'Unable to load https://cdn.example.com/style.css 500',
  },
  {
    name: 'more than a page can need',
    reply: { type: 'text/css', body: 'a'.repeat(17 * 1024 * 1024) },
    error: 'More than',
  },
])('$name is a failure', async ({ reply, error }) => {
  answer('cdn.example.com/style.css', reply);
  expect(await load({})).toEqual([expect.stringContaining(error)]);
});

test('a host that does not answer is given up', async () => {
  answer('cdn.example.com/style.css', { delay: 5000 });
  await background.evaluate(() => {
    // Every deadline shrinks to a hundredth: one of 10 seconds would pass after 100 milliseconds,
    // long before an answer that takes 5 seconds. The original is kept first, because the
    // replacement would otherwise call itself.
    const getSignal = AbortSignal.timeout.bind(AbortSignal);
    AbortSignal.timeout = (milliseconds) => getSignal(milliseconds / 100);
  });
  expect(await load({})).toEqual([expect.stringContaining('TimeoutError')]);
});

test('an allowed host cannot lead to this machine or its network', async () => {
  // The first address is one that may be loaded, so the refusal has to come from looking at where
  // the redirect leads.
  answer('cdn.example.com/style.css', {
    status: 302,
    headers: { location: 'https://localhost/secret.css' },
  });
  answer('localhost/secret.css', { body: 'secret' });
  expect(await load({})).toEqual([expect.stringContaining('Redirected to a refused address')]);
});

test.each([
  'file:///refused.css',
  'https://localhost/refused.css',
  'https://printer/refused.css',
  'https://printer.local./refused.css',
  'http://cdn.example.com/refused.css',
])('%s is not loaded', async (url) => {
  expect(await load({ url })).toEqual([expect.stringContaining('Not allowed')]);
  // The error alone could also come after a request was made, so this checks that none went out.
  expect(requestsTo(url)).toEqual([]);
});

test("cookies go to the page's own site, and not to where it leads", async () => {
  const own = 'https://site.example.com/style.css';
  const foreign = 'https://tracker.example/style.css';
  // SameSite=None lets the cookie go with cross-site requests, so if it is missing later, that
  // attribute is not the reason.
  const headers = { 'set-cookie': 'known=1; SameSite=None; Secure' };
  // Visiting both sites gives the browser a cookie for each, so there is one that could be sent to
  // the foreign site.
  for (const url of [own, foreign]) {
    answer(url, { body: 'p { color: red }', headers });
    await openPage(url);
  }
  await load({ url: own });
  // The visit made a request too, so the loader's is the last one.
  expect(requestsTo(own).at(-1)?.headers.cookie).toBe('known=1');

  answer(own, { status: 302, headers: { location: foreign } });
  expect(await load({ url: own, isPrivate: true })).toEqual(['p { color: red }']);
  // A visit would say 'document' here, while 'empty' marks a fetch, so this is the redirected
  // request and not the earlier visit.
  expect(requestsTo(foreign).at(-1)?.headers).toMatchObject({ 'sec-fetch-dest': 'empty' });
  expect(requestsTo(foreign).at(-1)?.headers.cookie).toBeUndefined();
});

test('what a site gives to its own page is not handed to another site', async () => {
  const url = 'https://site.example.com/style.css';
  let replies = 0;
  // Each request gets a text of its own, so two different texts mean two requests.
  answer(url, () => ({ body: `reply ${++replies}` }));
  const texts = await load({ url }, { url, origin: 'https://other.example.com' });
  // Both requests run at once and may be answered in either order, hence the sorting.
  expect(texts.toSorted()).toEqual(['reply 1', 'reply 2']);
});

const image = { responseType: 'data-url', mimeType: undefined } as const;

// An outdated style sheet is asked for again, while an image is taken from the cache even when
// outdated. A private request goes to the network although the answer allows an hour of caching.
test.each([
  { name: 'a style sheet', request: {}, maxAge: 3600, requests: 1 },
  { name: 'an outdated style sheet', request: {}, maxAge: 0, requests: 2 },
  { name: 'an outdated image', request: image, maxAge: 0, requests: 1 },
  { name: 'a private style sheet', request: { isPrivate: true }, maxAge: 3600, requests: 2 },
])('$name loads from the network $requests times', async ({ name, request, maxAge, requests }) => {
  // The name makes the address differ from case to case, so none finds the cached answer of
  // another.
  const url = `https://cdn.example.com/${encodeURI(name)}.css`;
  answer(url, { headers: { 'cache-control': `max-age=${maxAge}` } });
  await load({ ...request, url });
  await load({ ...request, url });
  expect(requestsTo(url)).toHaveLength(requests);
});

import { beforeAll, describe, expect, test } from 'vitest';
import type {
  GmRequestDetails,
  GmResponse,
} from '../../extensions/reading-assistant/core/userscript-interface.ts';
import { OFFER_EVENT } from '../../extensions/reading-assistant/page-script-offer.ts';
import {
  answer,
  evaluateInBackground,
  openPage,
  requestsTo,
  withoutExtensions,
} from '../harness/index.ts';
import { installWithExposedInterface, waitForInterface } from './exposed-interface.ts';

const site = 'archiveofourown.org/bridge';
/**
 * The name of the callback that ended a request, and what it was called with.
 */
type Outcome = { callback: string; response?: GmResponse };

beforeAll(installWithExposedInterface);

/**
 * The answer has to be registered before the page is opened, because the address has no content of
 * its own. A test that needs other markup passes it in.
 */
async function openSite(html = '<!doctype html><title>Page</title><p>Text</p>') {
  answer(site, { body: html });
  const page = await openPage(site);
  await waitForInterface(page);
  return page;
}

/** Sends a request from the page and tells which callback ran with what. */
async function request(details: GmRequestDetails, callbacks = ['onload', 'onerror', 'ontimeout']) {
  const page = await openSite();
  // Functions cannot be passed into the page as arguments, so the callbacks travel as names and
  // are made there. The first one to run settles the promise. A name that is left out is not
  // handed to GM_xmlhttpRequest at all, which the test of timeouts relies on.
  return page.evaluate(
    (options, names) =>
      new Promise<Outcome>((resolve) => {
        const entries = names.map((callback) => [
          callback,
          (response?: GmResponse) => resolve({ callback, response }),
        ]);
        GM_xmlhttpRequest({ ...options, ...Object.fromEntries(entries) });
      }),
    details,
    callbacks,
  );
}

test('keeps a written value across a reload', async () => {
  const page = await openSite();
  const seenAtOnce = await page.evaluate(() => {
    const value = { list: [1, 'two'] };
    GM_setValue('kept', value);
    GM_setValue('deleted', true);
    GM_deleteValue('deleted');
    // Writing and reading both have to copy. This push changes the object that was written and the
    // next one changes an object that was read, and neither may show up in the final read.
    value.list.push('changed after writing');
    GM_getValue('kept', value).list.push('changed after reading');
    return [GM_getValue('kept'), GM_getValue('deleted', 'fallback')];
  });
  expect(seenAtOnce).toEqual([{ list: [1, 'two'] }, 'fallback']);

  // The page sees its values at once, but storage gets them later, so the reload has to wait for
  // this poll. The comparison of the whole storage also shows that the deleted value left nothing
  // behind.
  await expect
    .poll(() => evaluateInBackground('yarrowen', () => browser.storage.local.get()))
    .toEqual({ kept: { list: [1, 'two'] } });
  await page.reload();
  await waitForInterface(page);
  expect(await page.evaluate(() => GM_getValue('kept'))).toEqual({ list: [1, 'two'] });
});

describe('a request', () => {
  test('comes back with its status, headers and parsed reply', async () => {
    // The reply repeats the method, body and key that arrived, so a single comparison covers both
    // the way out and the way back.
    answer('api.openai.com/v1/models', ({ method, body, headers }) => ({
      status: 500,
      type: 'application/json',
      headers: { 'x-limit': '7' },
      body: JSON.stringify({ method, body, key: headers.authorization }),
    }));
    const { callback, response } = await request({
      method: 'POST',
      url: 'https://api.openai.com/v1/models',
      headers: { Authorization: 'Bearer key' },
      data: 'text',
      responseType: 'json',
    });
    // A status of 500 is still an answer, so it comes through onload and not through onerror.
    expect(callback).toBe('onload');
    expect(response).toMatchObject({
      status: 500,
      response: { method: 'POST', body: 'text', key: 'Bearer key' },
      responseText: '{"method":"POST","body":"text","key":"Bearer key"}',
      readyState: 4,
    });
    // The headers come as one text in which each line ends with a carriage return and a line feed,
    // as XMLHttpRequest gives them.
    expect(response?.responseHeaders).toContain('x-limit: 7\r\n');
  });

  test('gives a reply that is no JSON as text', async () => {
    answer('api.openai.com/broken', { body: '<p>Busy' });
    const url = 'https://api.openai.com/broken';
    const { response } = await request({ url, responseType: 'json' });
    // Text that cannot be parsed does not turn the request into an error: response then holds the
    // same text as responseText.
    expect(response).toMatchObject({ response: '<p>Busy', responseText: '<p>Busy' });
  });

  test('tells where it was redirected to', async () => {
    const finalUrl = 'https://cdn.jsdelivr.net/target';
    answer('github.com/moved', { status: 302, headers: { location: finalUrl } });
    answer(finalUrl, { body: 'there' });
    const { response } = await request({ url: 'https://github.com/moved' });
    // finalUrl is the address that answered in the end, not the one that was asked for.
    expect(response).toMatchObject({ finalUrl, responseText: 'there' });
  });

  // Without an ontimeout callback, a timeout falls to onerror, and the response is the same in
  // both cases.
  test.each([
    { callbacks: ['onload', 'onerror', 'ontimeout'], expected: 'ontimeout' },
    { callbacks: ['onload', 'onerror'], expected: 'onerror' },
  ])('that times out calls $expected when it has $callbacks', async ({ callbacks, expected }) => {
    // The delay of 2000 is far beyond the timeout of 200, so it is the timeout that ends the
    // request.
    answer('api.openai.com/slow', { delay: 2000 });
    const details = { url: 'https://api.openai.com/slow', timeout: 200 };
    expect(await request(details, callbacks)).toMatchObject({
      callback: expected,
      response: { status: 0, statusText: 'timeout', error: '请求超时', finalUrl: details.url },
    });
  });

  // None of these may throw in the caller. Even "no address", which cannot be parsed as a URL,
  // ends in onerror and comes back unchanged as finalUrl.
  test.each(['http://api.openai.com:1/', 'file:///etc/passwd', 'about:config', 'no address'])(
    'to %s fails',
    async (url) => {
      expect(await request({ url })).toMatchObject({
        callback: 'onerror',
        response: { status: 0, statusText: 'error', finalUrl: url, response: null },
      });
    },
  );

  // Just the last row carries the cookie. The same address with POST goes without it, and so does
  // another page of the same host with GET.
  test.each([
    { url: 'https://fanyi.baidu.com/langdetect', method: 'GET', cookie: undefined },
    { url: 'https://github.com/settings/profile', method: 'GET', cookie: undefined },
    { url: 'https://github.com/owner/repo/issues/new', method: 'POST', cookie: undefined },
    { url: 'https://github.com/owner/repo/issues/new', method: 'GET', cookie: 'login=1' },
  ])('$method to $url carries the cookie $cookie', async ({ url, method, cookie }) => {
    const headers = { 'set-cookie': 'login=1; SameSite=None; Secure' };
    answer(url, { body: 'Text', headers });
    // The visit stores the cookie in the browser. SameSite=None with Secure lets it go along with
    // requests from other sites, so the SameSite rule is not what holds it back in the first three
    // rows.
    await openPage(url);
    const { response } = await request({ url, method });
    // The visit above was itself a request to this address, so the one to look at is the last.
    expect(requestsTo(url).at(-1)?.headers.cookie).toBe(cookie);
    // Nothing that is meant for the reader alone comes back into the site's page.
    expect(response).toMatchObject({ status: 200, responseText: cookie ? '' : 'Text' });
  });

  test('to Anthropic says that it comes from a browser', async () => {
    const url = 'https://api.anthropic.com/v1/messages';
    answer(url, { body: '{}' });
    await request({ url, headers: { 'x-api-key': 'key' } });
    // The caller gives the key alone; the second header is added on the way.
    expect(requestsTo(url)[0]?.headers).toMatchObject({
      'x-api-key': 'key',
      'anthropic-dangerous-direct-browser-access': 'true',
    });
  });

  test('finds its own callbacks whatever the order of the answers', async () => {
    // Held back by 300, so that the reply to the second request overtakes it.
    answer('api.openai.com/first', { delay: 300, body: 'first' });
    answer('api.openai.com/second', { body: 'second' });
    const page = await openSite();
    const replies = await page.evaluate(async () => {
      const order: string[] = [];
      const ask = (path: string) =>
        new Promise<string>((resolve) => {
          const url = `https://api.openai.com/${path}`;
          const onload = ({ responseText }: GmResponse) => {
            order.push(path);
            resolve(responseText);
          };
          GM_xmlhttpRequest({ url, onload });
        });
      // Promise.all lists the texts in the order of the calls, which shows that each call got its
      // own reply. The array order records how the replies really arrived.
      return { texts: await Promise.all([ask('first'), ask('second')]), order };
    });
    expect(replies).toEqual({ texts: ['first', 'second'], order: ['second', 'first'] });
  });
});

test('the network proxy serves nobody but pages of the site', async () => {
  answer('api.openai.com/open', { body: 'reply' });
  const response = await evaluateInBackground('yarrowen', () =>
    browser.runtime.sendMessage({
      type: 'GM_xmlhttpRequest',
      details: { url: 'https://api.openai.com/open' },
    }),
  );
  // The address has an answer waiting, so the error is due to who sends the message. The empty
  // list below shows that no request went out.
  expect(response).toMatchObject({ status: 0, statusText: 'error' });
  expect(requestsTo('api.openai.com/open')).toEqual([]);
});

test('scripts of the site see neither keys nor the token', async () => {
  // Stored before the page opens, so that the interface already has this key when the page asks
  // for it.
  await evaluateInBackground('yarrowen', () =>
    browser.storage.local.set({ openai_keys_string: 'sk-secret' }),
  );
  // The page's own script records what reaches it: messages to the window, with and without
  // capture, anything handed to the function in the offer event, and the text and own properties
  // of added nodes.
  const page = await openSite(`<!doctype html><script>
    window.seen = [];
    const see = (value) => seen.push(JSON.stringify(value));
    for (const capture of [true, false]) {
      addEventListener('message', ({ data }) => see(data), { capture });
    }
    document.dispatchEvent(new CustomEvent('${OFFER_EVENT}', { detail: see }));
    new MutationObserver((records) => {
      for (const { addedNodes } of records) {
        for (const node of addedNodes) see([node.textContent, ...Object.values(node)]);
      }
    }).observe(document, { childList: true, subtree: true });
  </script><p>Text`);
  const seen = await page.evaluate(async () => {
    // A write and a complete request both take place before the log is read, so that either of
    // them had its chance to leave a trace there.
    GM_setValue('deepseek_ai_keys_string', 'sk-secret-too');
    await new Promise<void>((resolve) =>
      GM_xmlhttpRequest({ url: 'https://api.openai.com/', onload: () => resolve() }),
    );
    return { key: GM_getValue('openai_keys_string'), log: Reflect.get(window, 'seen') as string[] };
  });
  expect(seen.key).toBe('sk-secret');
  // Proves that the recording worked. With an empty log, the next check would pass without meaning
  // anything.
  expect(seen.log.join()).toContain('Text');
  // "sk-secret" also matches the start of the key that was just written. The second half of the
  // pattern looks for 32 hexadecimal digits in a row, the form in which the token would show.
  expect(seen.log.join()).not.toMatch(/sk-secret|[\da-f]{32}/);
});

test('works in a page that forbids inline scripts', async () => {
  answer(site, { body: 'Text', headers: { 'content-security-policy': "script-src 'self'" } });
  // The policy allows scripts from the page's own origin and no inline ones. The test fails if the
  // interface does not appear in spite of it.
  await waitForInterface(await openPage(site));
});

test('menu commands can be reached in the footer', async () => {
  const page = await openPage('archiveofourown.org/works/search', { phone: true });
  await waitForInterface(page);
  await page.evaluate(() => {
    // Registered first and removed last, so the single button found below also shows that the
    // identifier removed the right command.
    const removed = GM_registerMenuCommand('旧', () => {});
    GM_registerMenuCommand('打开设置面板', () => GM_notification('<b>已打开</b>', 'Yarrowen'));
    GM_unregisterMenuCommand(removed);
  });
  // No press reaches a page that nobody sees yet.
  await page.waitForFunction(() => document.documentElement.style.clipPath === '');
  await page.click('#footer summary');
  const buttons = await page.$$('#footer details button');
  expect(buttons).toHaveLength(1);
  await buttons[0]?.click();
  // The prefix >>> makes Puppeteer search inside shadow roots as well.
  const notice = await page.waitForSelector('>>> [role="status"] > div');
  // The tags can be read in innerText, so the message was inserted as text and not as markup. The
  // title stands first although it is the second argument.
  expect(await notice?.evaluate((element) => element.innerText)).toBe('Yarrowen\n<b>已打开</b>');
  await buttons[0]?.click();
  // Pressing again must not pile up notices: one is still all there is.
  expect(await page.$$('>>> [role="status"] > div')).toHaveLength(1);
});

test('the seasonal hat loads', async () => {
  const page = await openSite();
  const width = await page.evaluate(async () => {
    const image = new Image();
    image.src = GM_getResourceURL('santaHat');
    // decode rejects when the image cannot be loaded or read, so a wrong address fails here,
    // before the width is looked at.
    await image.decode();
    return image.naturalWidth;
  });
  expect(width).toBeGreaterThan(0);
});

// Comes last: it leaves the real page script installed.
test('when the extension is gone, values keep working and requests end', async () => {
  const page = await openSite();
  // The page was opened while the extension was there, and the action runs between its removal and
  // its return. The functions in the page therefore have to manage alone.
  const outcome = await withoutExtensions(() =>
    page.evaluate(
      () =>
        new Promise((resolve) => {
          GM_setValue('late', 'kept');
          GM_xmlhttpRequest({
            url: 'https://api.openai.com/',
            timeout: 100,
            onload: () => resolve('onload'),
            // Nobody is left to answer, so the timeout has to come from the page itself. The value
            // is read inside the callback to show that it still holds at that time.
            ontimeout: () => resolve(['ontimeout', GM_getValue('late')]),
          });
        }),
    ),
  );
  expect(outcome).toEqual(['ontimeout', 'kept']);
});

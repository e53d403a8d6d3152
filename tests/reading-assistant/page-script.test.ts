/*
 * Checks how the assistant starts in pages of the site: when it does, where it must not, what it
 * leaves on the window and what it logs. Most tests set a reply, open the page and wait for
 * `yarrowen_running` on its window, the sign that the assistant has started. Stored values are
 * read and written through the extension's background.
 */
import type { Page } from 'puppeteer-core';
import { expect, test } from 'vitest';
import type { LogEntry } from '../../extensions/reading-assistant/core/log-entry.ts';
import { answer, evaluateInBackground, openPage, withoutExtensions } from '../harness/index.ts';

const page = '<!doctype html><title>Page</title><p>Text</p>';

/**
 * An empty list stands for a log that has not been written yet, so that polling can go on until
 * entries arrive.
 */
const readStoredLog = async (): Promise<LogEntry[]> => {
  const { ao3_log_history: log } = await evaluateInBackground('yarrowen', () =>
    browser.storage.local.get('ao3_log_history'),
  );
  return log ?? [];
};

test('puts nothing but two names on the window', async () => {
  answer('archiveofourown.org/names', { body: page });
  answer('example.com/names', { body: page });
  const getNames = (opened: Page) =>
    opened.evaluate(() => Object.getOwnPropertyNames(window).sort());
  const onSite = await openPage('archiveofourown.org/names');
  // A page of another site shows which names the browser itself puts on a window. What remains
  // after subtracting them comes from the assistant.
  const ownNames = await getNames(await openPage('example.com/names'));
  // The assistant may start after the page has loaded.
  await expect
    .poll(async () => (await getNames(onSite)).filter((name) => !ownNames.includes(name)))
    .toEqual(['monthMap', 'yarrowen_running']);
});

test('leaves alone what is no page', async () => {
  // Compared whole with the document at the end, so a single added element or attribute would be
  // noticed.
  const feed = '<feed><title>Works</title></feed>';
  answer('archiveofourown.org/feed', { type: 'application/xml', body: feed });
  answer('archiveofourown.org/after', { body: page });
  const opened = await openPage('archiveofourown.org/feed');
  // Long enough for the assistant to start.
  const after = await openPage('archiveofourown.org/after');
  // The second page is opened later, so once the assistant runs there, it would have had its time
  // in the feed too.
  await after.waitForFunction(() => window.yarrowen_running);
  expect(await opened.evaluate(() => document.documentElement.outerHTML)).toBe(feed);
});

test('does not start while a page pauses before the end of its footer', async () => {
  // Holds the parser for three seconds in the middle of the footer. The inline script after it
  // runs only then, and records whether the assistant was already there.
  answer('slow.example/pause.js', { body: '', delay: 3000 });
  answer('archiveofourown.org/pausing', {
    body: `${page}<div id="footer"><script src="https://slow.example/pause.js"></script>
      <script>window.wasRunning = 'yarrowen_running' in window</script></div>`,
  });
  const opened = await openPage('archiveofourown.org/pausing');
  await opened.waitForFunction(() => window.yarrowen_running);
  expect(await opened.evaluate(() => Reflect.get(window, 'wasRunning'))).toBe(false);
});

// The frame shows a page of the same site, so its address alone would not keep the assistant out.
// One click causes both errors: the handler first leaves a rejected promise without a catch, then
// stops at a name that does not exist.
test('starts in pages, never in a frame, and logs the errors of the site', async () => {
  answer('archiveofourown.org/framed', { body: page });
  answer('archiveofourown.org/broken', {
    body: `${page}<iframe src="/framed"></iframe>
      <button onclick="Promise.reject(new Error('refused')); undefinedName">Fail</button>`,
  });
  const opened = await openPage('archiveofourown.org/broken');
  await opened.waitForFunction(() => window.yarrowen_running);
  expect(await opened.evaluate(() => 'yarrowen_running' in window.frames[0]!)).toBe(false);
  // Clicked only when the assistant is running, since errors before its listeners are in place
  // would not be logged.
  await opened.click('button');
  await expect.poll(readStoredLog).toEqual(
    expect.arrayContaining([
      expect.objectContaining({
        message: '未捕获的全局异常',
        data: expect.objectContaining({ message: expect.stringContaining('undefinedName') }),
      }),
      expect.objectContaining({
        message: '未处理的 Promise 拒绝',
        data: { reason: 'refused', stack: expect.stringContaining('onclick') },
      }),
    ]),
  );
  // The log may hold starts from other pages as well, so the expected line has to be among them,
  // not alone.
  const starts = (await readStoredLog()).filter(({ message }) => message.includes('初始化开始'));
  expect(starts.map(({ message }) => message)).toContain('插件初始化开始，版本：v1.9.0-2026-05-25');
});

// Each value has the wrong type for at least some of the ten keys, and each row puts one value
// under all of them. A start that trusts what it reads would throw.
test.each([{ value: null }, { value: 'text' }, { value: 5 }, { value: {} }, { value: [null] }])(
  'starts whole when values are $value',
  async ({ value }) => {
    const keys = [
      'custom_services_list',
      'ao3_log_history',
      'ao3_log_auto_clear',
      'ao3_translation_profiles',
      'ao3_migration_version',
      'google_ai_keys_array',
      'openai_keys_string',
      'enable_img_proxy',
      'img_proxy_prefix',
      'ao3_export_templates',
    ];
    const values = Object.fromEntries(keys.map((key) => [key, value]));
    // These two come last and are valid: the custom mode brings the odd proxy prefix into use for
    // the image in the page, and "bilingual" makes the later switch to "translation_only" a real
    // change.
    await evaluateInBackground('yarrowen', (stored) => browser.storage.local.set(stored), {
      ...values,
      img_proxy_mode: 'custom',
      translation_display_mode: 'bilingual',
    });
    // The page's own script collects errors from the beginning, before the assistant starts.
    answer('archiveofourown.org/start', {
      body: `<!doctype html><script>
      window.errors = [];
      addEventListener('error', ({ message }) => errors.push(message));
    </script><div id="main"><p class="userstuff"><img src="/a.png"></p></div>`,
    });
    const opened = await openPage('archiveofourown.org/start');
    await opened.waitForFunction(() => window.yarrowen_running);
    // The last part to start follows what other pages change.
    await evaluateInBackground('yarrowen', () =>
      browser.storage.local.set({ translation_display_mode: 'translation_only' }),
    );
    // The class appears only if the start got as far as following changes in storage, so the list
    // of errors is read after the whole start.
    await opened.waitForSelector('body.ao3-translation-only');
    expect(await opened.evaluate(() => Reflect.get(window, 'errors'))).toEqual([]);
  },
);

test('scripts of a page that was open before the extension see no message of it', async () => {
  answer('archiveofourown.org/early', {
    body: `<!doctype html><script>
      window.seen = [];
      addEventListener('message', ({ data }) => seen.push(data), { capture: true });
    </script>`,
  });
  // The page's listener is registered before the extension arrives, and in the capture phase. A
  // message posted on the window would therefore reach it.
  const opened = await withoutExtensions(() => openPage('archiveofourown.org/early'));
  await opened.waitForFunction(() => window.yarrowen_running);
  expect(await opened.evaluate(() => Reflect.get(window, 'seen'))).toEqual([]);
});

test('starts in a page that was left at once, when the reader comes back', async () => {
  // On its first visit the page leaves for "/next?second" right after loading. The mark in
  // `sessionStorage` survives the way back, so a page that is loaded again stays.
  answer('archiveofourown.org/left', {
    body: `<!doctype html><div id="main">Text</div><script>
      // The browser may load it again instead of keeping it.
      if (!sessionStorage.isLeft) onload = () => setTimeout(() => {
        sessionStorage.isLeft = true;
        location.href = '/next?second';
      });
    </script>`,
  });
  answer('archiveofourown.org/next', { body: page });
  const left = await openPage('archiveofourown.org/next');
  // Each time it is left at another point of the start.
  for (let round = 0; round < 3; round++) {
    // Clearing the mark lets "/left" leave again in this round. The navigation waits for a timer,
    // so that `evaluate` can return before its page is gone.
    await left.evaluate(() => {
      sessionStorage.clear();
      setTimeout(() => (location.pathname = '/left'));
    });
    // The query tells this page from the "/next" the round started on, where the assistant may be
    // running already.
    await left.waitForFunction(() => location.search === '?second' && window.yarrowen_running);
    await left.evaluate(() => void setTimeout(() => history.back()));
    await left.waitForFunction(() => location.pathname === '/left' && window.yarrowen_running);
  }
});

test('updates online glossaries when a page starts', async () => {
  const address = 'https://raw.githubusercontent.com/owner/repo/main/Terms.txt';
  answer(address.replace('https://', ''), { body: 'Version: 2\nTerms\nlamp: 灯' });
  answer('archiveofourown.org/glossary', { body: page });
  // The stored version 1 is older than the served version 2. It must be there before the page
  // opens, because the update is expected from the start alone and no test code asks for it.
  await evaluateInBackground(
    'yarrowen',
    (url) => browser.storage.local.set({ ao3_glossary_metadata: { [url]: { version: '1' } } }),
    address,
  );
  await openPage('archiveofourown.org/glossary');
  const readGlossaries = async () => {
    const stored = await evaluateInBackground('yarrowen', () => browser.storage.local.get());
    return stored.ao3_imported_glossary;
  };
  await expect.poll(readGlossaries).toMatchObject({ [address]: { terms: { lamp: '灯' } } });
});

/*
 * Drives a browser page to check how online glossaries are imported, refused and updated, and how
 * the answer about a repository's feedback page is remembered. Before each test the stored values
 * are replaced, default replies are set and a new page loads the module. A test then sets further
 * replies, stores metadata, calls the module inside the page and compares what it has stored. The
 * helpers share the `page` variable, so they work only after `beforeEach` has assigned it.
 */
import type { Page } from 'puppeteer-core';
import { beforeAll, beforeEach, expect, test } from 'vitest';
import { answer, loadModule, openPage, requestsTo, type Reply } from '../harness/index.ts';
import { installWithExposedInterface, waitForInterface } from './exposed-interface.ts';
import { addToStorage, readStorage, replaceStorage } from './extension-storage.ts';

/**
 * A type for the functions given to `page.evaluate`, which run in the page and find `module`
 * there. The declaration creates nothing on the side of the test.
 */
declare const module: typeof import('./glossary-modules.ts');

const folder = 'https://raw.githubusercontent.com/owner/repo/main';
const mirrorFolder = 'https://cdn.jsdelivr.net/gh/owner/repo@main';
/**
 * The space is encoded here, while the import is expected to report the decoded name, "My Terms".
 */
const address = `${folder}/My%20Terms.txt`;
const mirror = `${mirrorFolder}/My%20Terms.txt`;
const issuePage = 'https://github.com/owner/repo/issues/new';

/**
 * Five entries in four sections, of which the import counts four in its message. The separators
 * differ on purpose of coverage: a colon, an equals sign and a full-width colon. In this template
 * `\\d` yields `\d`, and `$&` stays as it is, because only `${` starts a placeholder.
 */
const write = (version: string) => `Version: ${version}\nTerms\nlamp: 灯\nThe stair = 楼 梯
  General Terms\nwho: 谁\nForbidden Terms\nNASA\nRegex\n\\d+：$&`;

let page: Page;

beforeAll(installWithExposedInterface);

beforeEach(async () => {
  await replaceStorage();
  answer('archiveofourown.org/glossaries', { body: '<!doctype html><title>Page</title>' });
  // A default that the feedback test replaces with a redirect.
  answerAt(issuePage, { status: 404 });
  page = await openPage('archiveofourown.org/glossaries');
  await waitForInterface(page);
  await loadModule(page, 'tests/reading-assistant/glossary-modules.ts');
});

function answerAt(url: string, reply: Reply): void {
  // `answer` is given addresses without their scheme, so it is cut off here.
  answer(url.replace('https://', ''), reply);
}

const read = (key: string) => page.evaluate((name) => GM_getValue(name), key);

const store = (values: Record<string, unknown>) =>
  page.evaluate((stored) => {
    for (const [key, value] of Object.entries(stored)) GM_setValue(key, value);
  }, values);

const importFrom = (url: string) =>
  page.evaluate((from) => module.importOnlineGlossary(from, { silent: true }), url);

const checkForUpdates = () => page.evaluate(() => module.checkForGlossaryUpdates());

test('imports a glossary, from the mirror when the host fails', async () => {
  answerAt(address, { status: 404 });
  answerAt(mirror, { body: write('1.2') });
  // What the reader has set must outlive the import: the glossary stays switched off and keeps its
  // maintainer, although the text names none and the message therefore says "未知".
  await store({ ao3_glossary_metadata: { [address]: { enabled: false, maintainer: 'Me' } } });
  // Not awaited yet, since the promise settles only with the import. The listener has to be in the
  // page before the import starts, or the event would pass unheard.
  const wasRaised = page.evaluate(
    () =>
      new Promise((resolve) =>
        document.addEventListener('ao3-glossary-imported', () => resolve(true), { once: true }),
      ),
  );
  expect(await importFrom(address)).toEqual({
    success: true,
    name: 'My Terms',
    message:
      '已成功导入 My Terms 术语表，共 4 个词条。版本号：v1.2，维护者：未知。 (通过备用链接下载)',
  });
  expect(await wasRaised).toBe(true);
  expect(await read('ao3_glossary_metadata')).toEqual({
    [address]: {
      enabled: false,
      maintainer: 'Me',
      version: '1.2',
      last_imported: expect.stringMatching(/^\d{4}-\d\d-\d\d \d\d:\d\d:\d\d$/),
    },
  });
  // The terms are filed under the address that was asked for, not under the mirror that delivered
  // them. Otherwise a later update would not find them by their metadata.
  expect(await read('ao3_imported_glossary')).toMatchObject({
    [address]: { terms: { lamp: '灯' }, forbiddenTerms: ['NASA'] },
  });
  expect(await read('ao3_glossary_raw_text_cache')).toEqual({ [address]: write('1.2') });
  expect(await read('ao3_last_selected_glossary_url')).toBe(address);
  expect(await read('ao3_glossary_state_version')).toBe(1);

  // Nothing has to be translated anew when the same terms come again.
  expect(await importFrom(address)).toMatchObject({ success: true });
  expect(await read('ao3_glossary_state_version')).toBe(1);
});

// The rows fail at different stages: a blank address, a scheme other than https, a download that
// fails at both hosts, and a text without the required header. For the download, the message
// carries the 410 of the mirror, not the 404 of the first host.
test.each([
  { url: ' ', message: 'URL 不能为空。' },
  { url: address.replace('https', 'http'), message: '链接格式不正确' },
  { url: `${folder}/gone.txt`, message: '下载 gone 术语表失败！请检查网络连接或链接。(HTTP 410)' },
  { url: `${folder}/bad.txt`, message: '导入 bad 术语表失败：文件格式错误：必须在文件头部' },
])('refuses $url', async ({ url, message }) => {
  answerAt(`${folder}/gone.txt`, { status: 404 });
  answerAt(`${mirrorFolder}/gone.txt`, { status: 410 });
  answerAt(`${folder}/bad.txt`, { body: 'Terms\na: b' });
  expect(await importFrom(url)).toMatchObject({
    success: false,
    message: expect.stringContaining(message),
  });
  // A refusal must leave no trace, not even an empty collection.
  expect(await read('ao3_imported_glossary')).toBeUndefined();
});

test('updates the glossaries that have a newer version', async () => {
  const names = ['old', 'same', 'new', 'broken', 'deleted'];
  const [old, same, unversioned, broken, deleted] = names.map((name) => `${folder}/${name}.txt`);
  // Version 1.10 is newer than 1.9 only if the parts are compared as numbers: 10 is more than 9,
  // but as text or as a decimal fraction "1.10" would come first.
  for (const name of names) answerAt(`${folder}/${name}.txt`, { body: write('1.10') });
  answerAt(broken!, { body: 'nothing' });
  // The executor of a promise runs at once, so `reply` is already the real `resolve` when the
  // promise has been made. The empty function merely satisfies the type until then.
  let reply = () => {};
  const wasDeleted = new Promise<void>((resolve) => (reply = resolve));
  answer(deleted!.replace('https://', ''), async () => {
    await wasDeleted;
    return { body: write('1.10') };
  });
  const elsewhere = 'https://elsewhere.example/terms.txt';
  const metadata = {
    [elsewhere]: { version: '1' },
    [old!]: { version: '1.9', enabled: false },
    [same!]: { version: '1.10' },
    [unversioned!]: {},
    [broken!]: { version: '1' },
  };
  // The deleted glossary is added here and not in `metadata`, so that `metadata` can serve below
  // as the expected rest.
  await store({ ao3_glossary_metadata: { ...metadata, [deleted!]: { version: '1' } } });
  // Awaiting the check here would never end, as one of its replies is held back until `reply` is
  // called.
  const check = checkForUpdates();
  // The entry may be removed only once its request is under way. Removed earlier, the glossary
  // would not be asked for, and the test would prove nothing.
  await expect.poll(() => requestsTo(deleted!)).toHaveLength(1);
  await page.evaluate((url) => {
    const known = GM_getValue<Record<string, unknown>>('ao3_glossary_metadata', {});
    delete known[url];
    GM_setValue('ao3_glossary_metadata', known);
  }, deleted!);
  reply();
  await check;
  const updated = { version: '1.10', last_updated: expect.any(String) };
  // Entries for `elsewhere`, `same` and `broken` come through unchanged, the two updated ones
  // override theirs, and the deleted one must not return with its late reply.
  expect(await read('ao3_glossary_metadata')).toEqual({
    ...metadata,
    [old!]: { ...updated, enabled: false },
    [unversioned!]: updated,
  });
  const stored = (await read('ao3_imported_glossary')) as object;
  // Sorted by address, "new.txt" comes before "old.txt".
  expect(Object.keys(stored).toSorted()).toEqual([unversioned, old]);
  expect(requestsTo(elsewhere)).toEqual([]);
});

test('an update in a background tab keeps what another tab has imported meanwhile', async () => {
  const key = 'ao3_glossary_metadata';
  let reply = () => {};
  const isOver = new Promise<void>((resolve) => (reply = resolve));
  answer(address.replace('https://', ''), async () => {
    await isOver;
    return { body: write('2') };
  });
  await store({ [key]: { [address]: { version: '1' } } });
  const check = checkForUpdates();
  await expect.poll(() => requestsTo(address)).toHaveLength(1);
  // The second page comes to the front and so puts the first, whose update still waits for its
  // reply, in the background.
  await openPage('archiveofourown.org/glossaries');
  expect(await page.evaluate(() => document.hidden)).toBe(true);
  const imported = `${folder}/New.txt`;
  // Stands for an import in the other tab. The first tab read its metadata before this, so writing
  // that older copy back whole would lose the new entry.
  await addToStorage({ [key]: { [address]: { version: '1' }, [imported]: { version: '5' } } });
  reply();
  await check;
  await expect
    .poll(() => readStorage(key))
    .toMatchObject({ [address]: { version: '2' }, [imported]: { version: '5' } });
});

test('asks once a day whether a repository takes feedback', async () => {
  answerAt(issuePage, { status: 302, headers: { location: '/login?return_to=x' } });
  answerAt('https://github.com/login', { body: 'Sign in' });
  const check = () =>
    page.evaluate(async () => {
      const { GitHubStatusManager } = module;
      // Null means not yet known, which differs from a known "no". Hence the first round starts
      // with null and the second with the remembered false.
      const known = GitHubStatusManager.getSync('owner', 'repo');
      const [first, second] = await Promise.all([
        GitHubStatusManager.check('owner', 'repo'),
        GitHubStatusManager.check('owner', 'repo'),
      ]);
      return [known, first, second];
    });
  expect(await check()).toEqual([null, false, false]);
  expect(await check()).toEqual([false, false, false]);
  // Four checks in two rounds share one request: the simultaneous pair waits for the same answer,
  // and the second round uses the stored one.
  expect(requestsTo(issuePage)).toHaveLength(1);
});

/*
 * Starts a second copy of the background inside a blank extension page, where the test can first
 * break or replace parts of the browser's interface. Settings go into storage before the start,
 * since the copy reads them from there. Both backgrounds hear the same messages and shortcuts, so
 * a test watches the copy alone, through its page title or the errors it collects.
 */
import type { Page } from 'puppeteer-core';
import { beforeEach, expect, test } from 'vitest';
import { NEWS_URL } from '../../extensions/dark-theme/shared/build-constants.ts';
import { answer, loadModule, openExtensionPage, openPage } from '../harness/index.ts';
import { evaluateInBrowserWindow } from '../harness/session.ts';

declare const module: typeof import('../../extensions/dark-theme/background/extension.ts');

let background: Page;

/** A second background beside the true one; it only starts when a test says so. */
beforeEach(async () => {
  background = await openExtensionPage('noctilumen', '/blank-test-page.html');
  await loadModule(background, 'extensions/dark-theme/background/extension.ts');
  // Empties the storage that both backgrounds share, so that the copy starts from the defaults and
  // what its own test stores.
  await background.evaluate(() => browser.storage.sync.clear());
});

test('a page that opens meanwhile waits for data files and automation', async () => {
  answer('site.example.com/', { body: '<p>Hello</p>' });
  const automation = { enabled: true, mode: 'location', behavior: 'OnOff' };
  await background.evaluate(async (stored) => {
    // Holds back every request made this way until the test fires "files-readable", so the data
    // files stay unread for as long as the test likes.
    window.XMLHttpRequest = class extends XMLHttpRequest {
      override send() {
        window.addEventListener('files-readable', () => super.send());
      }
    };
    browser.runtime.onMessage.addListener(({ type }) => {
      document.title = type;
    });
    // Messages to tabs are noted and not sent. They share the title with the incoming ones above,
    // so the title shows whichever came last.
    browser.tabs.sendMessage = async (_tabId, { type }) => {
      // A message without a type only asks whether anybody is there.
      if (type) document.title = type;
    };
    await browser.storage.sync.set({ automation: stored });
    // Not awaited, because a start that waits for the held files would keep this call from
    // returning.
    void module.Extension.start();
  }, automation);

  await openPage('site.example.com/');
  // The page has reported itself and had no reply yet, or the title would show the type of that
  // reply.
  await expect.poll(() => background.title()).toBe('cs-bg-document-connect');
  await background.evaluate(() => window.dispatchEvent(new Event('files-readable')));
  // With the files released, the page is told to clean up and gets no theme, so the automation has
  // been taken into account as well.
  await expect.poll(() => background.title()).toBe('bg-cs-clean-up');
});

test('commands work also when the start has failed in part', async () => {
  await background.evaluate(async () => {
    document.title = 'no icon yet';
    // The first call throws, and before that puts a working function in its place. The next
    // attempt to set an icon therefore succeeds and shows in the title.
    browser.browserAction.setIcon = () => {
      browser.browserAction.setIcon = async () => {
        document.title = 'icon set';
      };
      throw new Error('The first icon fails');
    };
    await module.Extension.start();
  });
  // The start has ended despite the error and hasn't tried the icon again. What changes the title
  // later must come from the command.
  expect(await background.title()).toBe('no icon yet');
  await evaluateInBrowserWindow(
    `document.querySelector('[id*="noctilumen"] [key="D"]').doCommand()`,
  );
  await expect.poll(() => background.title()).toBe('icon set');
});

test.each([
  {
    name: 'the services that Android lacks',
    remove: () => {
      for (const service of ['commands', 'contextMenus', 'theme', 'windows']) {
        Object.defineProperty(browser, service, { value: undefined });
      }
      Object.assign(browser.browserAction, { setIcon: undefined });
    },
  },
  {
    name: 'an answer about permissions',
    remove: () => {
      browser.permissions.contains = () => Promise.reject(new Error('Unknown permission'));
    },
  },
])('the background does without $name', async ({ remove }) => {
  answer(NEWS_URL, { body: '[]' });
  // The function runs in the page, before the start. It travels there as source text, so it can
  // use nothing from the test around it.
  await background.evaluate(remove);
  const failures = await background.evaluate(async () => {
    const messages: string[] = [];
    // Gathers logged errors as well as rejections that nobody handled, so a failure counts whether
    // the background reports it or not.
    console.error = (...parts) => messages.push(parts.join(' '));
    window.addEventListener('unhandledrejection', ({ reason }) => messages.push(String(reason)));
    // Both settings call for services that one of the rows removes. Left at their defaults, they
    // might never touch them.
    await browser.storage.sync.set({ enableContextMenus: true, changeBrowserTheme: true });
    await module.Extension.start();
    // The start may leave work running that fails a little later, and this gives it time to do so.
    await new Promise((resolve) => setTimeout(resolve, 100));
    return messages;
  });
  expect(failures).toEqual([]);
});

test('a content script that runs already is woken, not doubled', async () => {
  answer('site.example.com/', { body: '<p>Hello</p>' });
  await background.evaluate(() => {
    browser.runtime.onMessage.addListener(({ type, scriptId }, { url }) => {
      const isConnect = type === 'cs-bg-document-connect' && url?.includes('site.example.com');
      // Adds the id of each script that reports itself. One report reads as "a1", and a second
      // from the same script as "a1 a1".
      if (isConnect) document.title += ` ${scriptId}`;
    });
  });
  await openPage('site.example.com/');
  await expect.poll(() => background.title()).toMatch(/^\w+$/);
  await background.evaluate(() => module.Extension.start());
  // The \1 demands the same id again. A script injected anew would bring an id of its own and fail
  // the match.
  await expect.poll(() => background.title()).toMatch(/^(\w+) \1$/);
});

// The reading site with the built extension and stand-in services, as a phone shows it.
import type { Page } from 'puppeteer-core';
import { answer, openPage } from '../harness/index.ts';
import {
  addTranslationServices,
  type ChooseFailure,
  type ServiceRequest,
} from '../stand-in-services/index.ts';
import { replaceStorage } from './extension-storage.ts';

/** Has the services fail as told, and gives the requests that they get from now on. */
export function serveTranslations(chooseFailure: ChooseFailure = () => undefined) {
  const asked: ServiceRequest[] = [];
  addTranslationServices(answer, (request) => {
    asked.push(request);
    return chooseFailure(request);
  });
  return asked;
}

/** Opens a page of the site for a reader with these settings. */
export async function openSitePage(
  path: string,
  values: Record<string, unknown> = {},
): Promise<Page> {
  await replaceStorage({
    enable_transDesc: true,
    from_lang: 'en',
    transEngine: 'deepseek_ai',
    deepseek_ai_keys_array: ['key'],
    ...values,
  });
  const page = await openPage(`archiveofourown.org${path}`, { phone: true, loggedIn: true });
  await page.waitForFunction(() => window.yarrowen_running);
  return page;
}

/** Opens a chapter that the reading site does not have; its texts have to be no other test's. */
export function openChapter(
  text: string,
  values: Record<string, unknown> = {},
  title = 'Landfall',
): Promise<Page> {
  const path = '/works/77/chapters/78';
  answer(`archiveofourown.org${path}`, {
    body: `<!doctype html><html lang="en"><title>Work</title>
      <meta name="viewport" content="width=device-width, initial-scale=1">
      <div id="main"><div id="workskin"><div id="chapters"><div class="chapter">
        <div class="chapter preface group"><h3 class="title"><a href="${path}">Chapter 2</a>: ${title}</h3></div>
        <div class="userstuff module" role="article">${text}</div>
      </div></div></div></div>`,
  });
  return openSitePage(path, values);
}

/** Has waits of the page take a twentieth of their time. */
export const hurry = (page: Page) =>
  page.evaluate(() => {
    const wait = window.setTimeout;
    Object.assign(window, {
      setTimeout: (run: () => void, milliseconds = 0) => wait(run, milliseconds / 20),
    });
  });

export const countTranslations = (page: Page) =>
  page.$$eval('.ao3-translated-content:not(.ao3-translation-error)', ({ length }) => length);

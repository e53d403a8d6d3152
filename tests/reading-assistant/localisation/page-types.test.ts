/*
 * Checks detectPageType against a table of addresses, some with content or a title that changes
 * the outcome. One bare page serves the whole table: for each case the browser's address, title
 * and body are replaced without a load, and the function is asked again. The types found come back
 * in the order of the table and are compared by position.
 */
import { expect, test } from 'vitest';
import type { PageType } from '../../../extensions/reading-assistant/localisation/page-type.ts';
import { answer, loadModule, openPage } from '../../harness/index.ts';

/**
 * Only a declaration for the compiler: the name is used inside page.evaluate, after loadModule has
 * run there.
 */
declare const module: { detectPageType(): PageType | undefined };

interface Case {
  path: string;
  type: PageType | undefined;
  /** What the page holds, where the path alone does not tell. */
  body?: string;
  title?: string;
}

/**
 * The spaces around the words are part of the case, as the type must be found in spite of them.
 */
const results = '<h2 class="heading"> Search Results </h2>';

/**
 * Some addresses come twice, with and without content: /works/search is the search form until a
 * results heading, English or Chinese, makes it works_search_results. Near misses count too, so
 * import=true is an import and import=1 is not. The path /constructor is a name that plain objects
 * inherit, so a careless lookup by path would find something there.
 */
const cases: Case[] = [
  { path: '/works/123', type: 'works_chapters_show' },
  { path: '/works/123/chapters/456', type: 'works_chapters_show' },
  { path: '/works/123/chapters/new', type: 'chapters_new' },
  { path: '/works/123/bookmarks', type: 'common' },
  { path: '/works/123', body: '<div id="main" class="works-update">', type: 'works_edit' },
  { path: '/works/new?import=true', type: 'works_import' },
  { path: '/works/new?import=1', type: 'works_new' },
  { path: '/works/search', body: results, type: 'works_search_results' },
  { path: '/works/search/', body: results, type: 'works_search_results' },
  {
    path: '/works/search',
    body: '<h2 class="heading">搜索结果</h2>',
    type: 'works_search_results',
  },
  { path: '/works/search', type: 'works_search' },
  { path: '/works/show', type: 'works_show' },
  { path: '/preferences', type: 'preferences' },
  { path: '/constructor', type: 'common' },
  { path: '/users/login', type: 'session_login' },
  { path: '/users/U', type: 'profile' },
  { path: '/users/U/pseuds', type: 'users_settings' },
  { path: '/users/U/pseuds/P', type: 'profile' },
  { path: '/users/U/pseuds/P/works', type: 'users_works_index' },
  { path: '/users/U/pseuds/P/collections', type: 'common' },
  { path: '/users/U/works/show_multiple', type: 'works_show_multiple' },
  { path: '/collections/C/works/12/chapters/34/edit', type: 'chapters_edit' },
  { path: '/collections/C/works', type: 'collections_dashboard_common' },
  { path: '/tags/T/works', type: 'tags_works_index' },
  { path: '/tags/T', type: 'tags_show' },
  { path: '/tags', type: 'tags_index' },
  { path: '/comments/55', type: 'common' },
  { path: '/comments/55', body: '<a href="/admin_posts">News</a>', type: 'admin_posts_show' },
  {
    path: '/any',
    body: '<div id="main" class="owned_tag_sets-show">',
    type: 'owned_tag_sets_show',
  },
  { path: '/takedown', type: 'dmca_policy_page' },
  { path: '/faq/tutorial', type: 'faq_page' },
  { path: '/first_login_help', type: undefined },
  {
    path: '/works/1',
    title: "You're clicking too fast!",
    body: '<main><h2>Too many page requests too quickly</h2></main>',
    type: 'error_too_many_requests',
  },
  { path: '/works/1', title: "You're clicking too fast!", type: 'works_chapters_show' },
];

test('tells the type of a page by its address and what it holds', async () => {
  answer('untouched.example/', { body: '<!doctype html><title>Page</title>' });
  const page = await openPage('untouched.example');
  await loadModule(page, 'extensions/reading-assistant/localisation/detect-page-type.ts');
  const found = await page.evaluate(
    (pages) =>
      pages.map(({ path, body = '', title = '' }) => {
        // This changes the address without a request, which browsers allow only within the same
        // origin, so the paths carry no host.
        history.replaceState(null, '', path);
        document.title = title;
        const { childNodes } = new DOMParser().parseFromString(body, 'text/html').body;
        // The old content goes out with the same call, so no case sees the markup of the one
        // before it.
        document.body.replaceChildren(...childNodes);
        // A value of undefined does not survive the way back from the browser as JSON, so both
        // sides of the comparison use null for it.
        return module.detectPageType() ?? null;
      }),
    cases,
  );
  // Each type is paired with its path, so a failure shows which address went wrong.
  expect(cases.map(({ path }, i) => [path, found[i]])).toEqual(
    cases.map(({ path, type }) => [path, type ?? null]),
  );
});

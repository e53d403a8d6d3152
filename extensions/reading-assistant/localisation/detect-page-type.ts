/*
 * Works out what kind of page is open, from the address and, where that does not settle it, from
 * the document. The sources are asked in a fixed order and the first answer wins: telling marks in
 * the document, whole paths, the rows of path patterns, classes of the body, and last the section
 * named by the dictionary's path pattern. Address and document are read afresh on each call and
 * nothing is kept, so the answer depends on what the document holds at that moment.
 */
import { I18N } from './dictionary/index.ts';
import type { PageType } from './page-type.ts';

/**
 * These match the pathname exactly. A trailing slash or a further segment is enough to miss them
 * and leave the page to the later steps.
 */
const wholePaths: Record<string, PageType> = {
  '/abuse_reports/new': 'report_and_support_page',
  '/support': 'report_and_support_page',
  '/known_issues': 'known_issues_page',
  '/tos': 'tos_page',
  '/content': 'content_policy_page',
  '/privacy': 'privacy_policy_page',
  '/dmca': 'dmca_policy_page',
  '/takedown': 'dmca_policy_page',
  '/tos_faq': 'tos_faq_page',
  '/diversity': 'diversity_statement',
  '/site_map': 'site_map',
  '/donate': 'donate_page',
  '/help/skins-basics.html': 'help_skins_basics',
  '/help/tagset-about.html': 'help_tagset_about',
  '/tag_sets': 'tag_sets_index',
  '/external_works/new': 'external_works_new',
  '/invite_requests': 'invite_requests_index',
  '/invite_requests/status': 'invite_requests_index',
  '/invite_requests/show': 'invite_requests_index',
  '/about': 'about_page',
  '/users/login': 'session_login',
  '/users/logout': 'session_logout',
};

/**
 * The address is the same before and after a search, so the heading chooses between the two.
 * "/works/search" is settled here; "/works/search/" misses this table and is caught by the rows,
 * which ignore the trailing slash.
 */
const searchPaths: Record<string, [form: PageType, results: PageType]> = {
  '/works/search': ['works_search', 'works_search_results'],
  '/people/search': ['people_search', 'people_search_results'],
  '/bookmarks/search': ['bookmarks_search', 'bookmarks_search_results'],
  '/tags/search': ['tags_search', 'tags_search_results'],
};

/**
 * The first row that fits counts. "*" stands for any segment, "#" for a number and "." for the end
 * of the path; without it more may follow.
 */
const pathRows: [path: string, type: PageType, condition?: () => boolean][] = [
  ['admin_posts/#', 'admin_posts_show'],
  ['admin_posts', 'admin_posts_index'],
  ['comments', 'admin_posts_show', () => holds('a[href="/admin_posts"]')],
  ['media', 'media_index'],

  ['users/*/pseuds/new', 'users_settings'],
  ['users/*/pseuds/*/works', 'users_works_index'],
  ['users/*/pseuds/*/bookmarks', 'users_bookmarks_index'],
  ['users/*/pseuds/*/series', 'users_series_index'],
  ['users/*/pseuds/*/gifts', 'users_gifts_index'],
  ['users/*/pseuds/*/edit', 'users_settings'],
  ['users/*/pseuds/*/orphan', 'orphans_new'],
  ['users/*/pseuds/*/.', 'profile'],
  ['users/*/pseuds/.', 'users_settings'],
  ['users/*/blocked/users', 'users_block_mute_list'],
  ['users/*/muted/users', 'users_block_mute_list'],
  ['users/*/dashboard', 'dashboard'],
  ['users/*/profile/edit', 'users_settings'],
  ['users/*/profile', 'profile'],
  ['users/*/stats', 'users_stats'],
  ['users/*/readings', 'users_history'],
  ['users/*/preferences', 'preferences'],
  ['users/*/edit', 'users_settings'],
  ['users/*/change_username', 'users_settings'],
  ['users/*/change_password', 'users_settings'],
  ['users/*/change_email', 'users_settings'],
  ['users/*/works/drafts', 'users_drafts_index'],
  ['users/*/series', 'users_series_index'],
  ['users/*/works/show_multiple', 'works_show_multiple'],
  ['users/*/works/edit_multiple', 'works_edit_multiple'],
  ['users/*/works', 'users_works_index'],
  ['users/*/bookmarks', 'users_bookmarks_index'],
  ['users/*/collections', 'users_collections_index'],
  ['users/*/subscriptions', 'users_subscriptions_index'],
  ['users/*/related_works', 'users_related_works_index'],
  ['users/*/gifts', 'users_gifts_index'],
  ['users/*/history', 'users_history'],
  ['users/*/inbox', 'users_inbox'],
  ['users/*/signups', 'users_signups'],
  ['users/*/assignments', 'users_assignments'],
  ['users/*/claims', 'users_claims'],
  ['users/*/invitations', 'users_invitations'],
  ['users/*/.', 'profile'],

  // A refused edit shows its form at the work's own address.
  ['works', 'works_edit', () => holds('div#main.works-update')],
  ['works/new', 'works_import', isImport],
  ['works/new', 'works_new'],
  ['works/search', 'works_search_results', showsSearchResults],
  ['works/search', 'works_search'],
  ['works/#/chapters/new', 'chapters_new'],
  ['works/#/chapters/#/edit', 'chapters_edit'],
  ['works/#/edit_tags', 'works_edit_tags'],
  ['works/#/edit', 'works_edit'],
  ['works/#/.', 'works_chapters_show'],
  ['works/#/navigate', 'works_chapters_show'],
  ['works/#/chapters/*', 'works_chapters_show'],
  ['works/.', 'works_index'],
  ['chapters/#', 'works_chapters_show'],
  ['series/#', 'series_show'],
  ['series/.', 'series_index'],
  ['orphans', 'orphans_new'],

  ['collections/new', 'collections_new'],
  ['collections/*/works/#/chapters/new', 'chapters_new'],
  ['collections/*/works/#/chapters/#/edit', 'chapters_edit'],
  ['collections/*/works/#/edit_tags', 'works_edit_tags'],
  ['collections/*/works/#/edit', 'works_edit'],
  ['collections/*/works/#/.', 'works_chapters_show'],
  ['collections/*/works/#/navigate', 'works_chapters_show'],
  ['collections/*/works/#/chapters/*', 'works_chapters_show'],
  ['collections', 'collections_dashboard_common'],

  ['tags/*', 'tags_works_index', () => getSegments().at(-1) === 'works'],
  ['tags/*', 'tags_show'],
  ['tags', 'tags_index'],
  ['tag_sets/new', 'tag_sets_new'],
  ['tag_sets/*/nominations/new', 'tag_sets_nominations_new'],
  ['skins/new', 'skins'],
  ['skins/#/edit', 'skins_edit'],
  ['skins/#', 'skins_show'],
  ['skins', 'skins'],
  ['bookmarks/#/new', 'bookmarks_new_for_work'],
  ['bookmarks/#', 'bookmarks_show'],
  ['bookmarks/.', 'bookmarks_index'],
];

/**
 * Asked only when no row fits the address, so a class here cannot overrule a path that is known.
 */
const bodyMarks: [selector: string, type: PageType][] = [
  ['body.dashboard', 'dashboard'],
  ['body.works.index', 'works_index'],
  ['body.works.show, body.chapters.show', 'works_chapters_show'],
];

/** Gives nothing for the help that new users are shown, which stays as it is. */
export function detectPageType(): PageType | undefined {
  // These three checks look at the document and come before the path, which would otherwise give
  // the page the type of its address.
  if (isRefusedForHaste()) return 'error_too_many_requests';
  if (holds('ul.media.fandom.index.group')) return 'media_index';
  if (holds('div#main.owned_tag_sets-show')) return 'owned_tag_sets_show';
  const path = location.pathname;
  // Has to return here: an undefined from one of the finders below only passes the question on,
  // and would end as "common".
  if (path.startsWith('/first_login_help')) return undefined;
  return findByWholePath(path) ?? findByRow() ?? findByBody() ?? findSection(path) ?? 'common';
}

/**
 * Title and heading must both match, so a page that merely has the phrase in its title is not
 * taken for the refusal. Without a heading the answer is no.
 */
function isRefusedForHaste(): boolean {
  if (!document.title.includes("You're clicking too fast!")) return false;
  const heading = document.querySelector('main h2')?.textContent ?? '';
  return heading.includes('Too many page requests too quickly');
}

function findByWholePath(path: string): PageType | undefined {
  if (path === '/') return holds('body.logged-in') ? 'dashboard' : 'front_page';
  // A prefix is enough here, so the pages below these addresses, such as
  // "/faq/skins-and-archive-interface", get the same type.
  if (path.startsWith('/wrangling_guidelines')) return 'wrangling_guidelines_page';
  if (path.startsWith('/faq')) return 'faq_page';
  if (Object.hasOwn(searchPaths, path)) return searchPaths[path]?.[showsSearchResults() ? 1 : 0];
  return Object.hasOwn(wholePaths, path) ? wholePaths[path] : undefined;
}

function findByRow(): PageType | undefined {
  const segments = getSegments();
  // A row whose path fits but whose condition fails is passed over, and the search goes on.
  // "/works" without the edit form skips the first works row and reaches "works/.", which gives
  // works_index. Conditions run only after the path has fitted. A narrow row must therefore stand
  // above a wider one: "works/new" for imports comes before the plain one.
  const row = pathRows.find(
    ([path, , condition]) => fits(segments, path) && (condition?.() ?? true),
  );
  return row?.[1];
}

function fits(segments: string[], path: string): boolean {
  // Goes by the length of the pattern, so further segments of the address are never looked at:
  // "/series/12/x" fits "series/#". An address that is too short fails, as its missing segment
  // equals no expected word.
  return path.split('/').every((expected, i) => {
    const segment = segments[i];
    if (expected === '.') return segment === undefined;
    if (expected === '*') return segment !== undefined;
    // A missing segment becomes an empty text, which is not a number. "12" passes, "12a" does not.
    return expected === '#' ? /^\d+$/.test(segment ?? '') : segment === expected;
  });
}

function findByBody(): PageType | undefined {
  return bodyMarks.find(([selector]) => holds(selector))?.[1];
}

/**
 * Joins the groups that the pattern caught with underscores, leaving out empty ones: "users" and
 * "inbox" would give "users_inbox". The name counts only if the Chinese dictionary has an entry of
 * its own under it, which is what the cast relies on; names inherited from Object do not pass.
 */
function findSection(path: string): PageType | undefined {
  const name = I18N.conf.rePagePath.exec(path)?.slice(1).filter(Boolean).join('_');
  return name && Object.hasOwn(I18N['zh-CN'], name) ? (name as PageType) : undefined;
}

/**
 * Dropping empty pieces removes the one before the leading slash and any from doubled or trailing
 * slashes. "/works/12/" gives "works" and "12", so that "." in a row still finds the end.
 */
function getSegments(): string[] {
  return location.pathname.split('/').filter(Boolean);
}

function holds(selector: string): boolean {
  return document.querySelector(selector) !== null;
}

function isImport(): boolean {
  return new URLSearchParams(location.search).get('import') === 'true';
}

/** The heading may have been put into Chinese before. */
function showsSearchResults(): boolean {
  // Only the first such heading is read, and its whole trimmed text has to match. Without a
  // heading the text is empty and the page counts as the form.
  const heading = document.querySelector('h2.heading')?.textContent.trim() ?? '';
  const english = 'Search Results';
  // If the dictionary has no such entry, the list holds undefined, which never equals the
  // heading's text.
  return [english, I18N['zh-CN'].public.static?.[english]].includes(heading);
}

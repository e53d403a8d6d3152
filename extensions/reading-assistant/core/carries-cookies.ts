import type { GmRequestOptions } from './userscript-interface.ts';

/** Where GitHub takes reports on a repository, from readers who are logged in. */
const ISSUE_PAGE = /^https:\/\/github\.com\/[^/?#]+\/[^/?#]+\/issues\/new$/;

/** Whether a request carries the reader's cookies: only a look at that page does. */
export function carriesCookies({ method, url }: GmRequestOptions): boolean {
  return (method || 'GET') === 'GET' && URL.canParse(url) && ISSUE_PAGE.test(new URL(url).href);
}

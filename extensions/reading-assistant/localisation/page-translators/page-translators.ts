/** Puts those parts of the site into Chinese that take more than the dictionary's rules. */
import type { PageType } from '../page-type.ts';
import { translateActionButtons } from './action-buttons.ts';
import { translateFirstLoginBanner } from './first-login-banner.ts';
import { translateFlashMessages } from './flash-notices.ts';
import { translateFrontPageIntro } from './front-page.ts';
import { translateHelpDialog } from './help-dialogs/translate-help-dialog.ts';
import { translateInformationPage } from './information-pages.ts';
import { translateInvitationRequestsPage } from './invitation-pages.ts';
import { translateTooManyRequestsPage } from './rate-limit-page.ts';
import { translateFoundResultsHeading, translateTagSetsHeading } from './result-headings.ts';
import { translateSearchResultsHeader } from './search-summary.ts';
import { translateSortButtons } from './sort-links.ts';
import { translateStatsChart } from './statistics-chart.ts';
import { translateTOSPrompt } from './terms-prompt.ts';

export { translateKudosSection } from './kudos.ts';
export { translateNominationRule } from './nomination-limits.ts';

type PageTranslator = (pageType: PageType) => void;

const everywhere: PageTranslator[] = [
  translateFirstLoginBanner,
  translateTOSPrompt,
  translateActionButtons,
  translateSortButtons,
  translateSearchResultsHeader,
  translateFlashMessages,
  translateTagSetsHeading,
  translateFoundResultsHeading,
  translateHelpDialog,
];

const byPageType: Partial<Record<PageType, PageTranslator>> = {
  front_page: translateFrontPageIntro,
  error_too_many_requests: translateTooManyRequestsPage,
  about_page: translateInformationPage,
  donate_page: translateInformationPage,
  diversity_statement: translateInformationPage,
  invite_requests_index: translateInvitationRequestsPage,
  users_stats: translateStatsChart,
};

/** What is rewritten as a whole: while a page loads, these parts wait for their end. */
export const REWRITTEN_PARTS = [
  'div.notice',
  'dl.stats',
  'dd > ul.notes',
  // Its last paragraph can be the site's.
  'li.collection .summary',
  // The page that refuses who opens others too fast
  'body:has(> header)',
  '#first-login-help-banner',
  '#tos_prompt',
  'div.intro.module',
  '#main:is(.about, .donate, .diversity, [class*="invite_requests-"])',
  '#kudos',
  '[id$="_category_tagnames_checkboxes"]',
].join();

/** No two of them change the same text, so their order is free. */
export function translatePageParts(pageType: PageType): void {
  for (const translate of everywhere) translate(pageType);
  byPageType[pageType]?.(pageType);
}

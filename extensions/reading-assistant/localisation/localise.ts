import { FeatureSet } from '../core/feature-switches.ts';
import { reorderCategoryCheckboxes } from './category-order.ts';
import { transTitle } from './document-title.ts';
import type { PageFollower } from './document-watcher.ts';
import { translateHeadingTags } from './heading-tags.ts';
import { applyMarkupRules } from './markup-rules.ts';
import { pageConfig, updatePageConfig } from './page-config.ts';
import { translateKudosSection, translatePageParts } from './page-translators/page-translators.ts';
import { transBySelector } from './selector-rules.ts';
import { reformatDates } from './site-dates.ts';
import { hasLetters } from './text-lookup.ts';
import { handleTrailingPunctuation } from './trailing-punctuation.ts';
import { traverseNodes, type LeftTexts } from './tree-walk.ts';

/** Keeps the page in Chinese while the site changes it. */
export const localisation: PageFollower = {
  onNavigation: localisePage,
  onChange: localiseContent,
  // Once for all of them: the site's script marks more than a hundred elements of a listing.
  onChangesEnd: translateParts,
};

/** Puts the whole page into Chinese, unless readers have switched that off. */
export function localisePage(): void {
  updatePageConfig();
  if (!FeatureSet.enable_ui_trans || !pageConfig.currentPageType) return;
  transTitle();
  transBySelector([document]);
  runHighPriorityFunctions([document], traverseNodes([document.body]));
  translateParts();
}

/** Does so for new or changed content. */
function localiseContent(root: Element): void {
  if (!FeatureSet.enable_ui_trans) return;
  // The site's script marks more than a hundred links of a listing, most of them long in Chinese: in
  // such an element only labels can be left.
  const hasEnglish = hasLetters(root.textContent);
  const left = traverseNodes([root]);
  if (!hasEnglish) return;
  transBySelector([root]);
  runHighPriorityFunctions([root], left);
}

/** Does so for all that a loading page has brought at a time, which can be thousands of items. */
export function localiseArrived(nodes: (Element | Text)[]): void {
  // Some types show only in the headings.
  updatePageConfig();
  const left = traverseNodes(nodes);
  const elements = nodes.filter((node) => node instanceof Element);
  transBySelector(elements);
  runHighPriorityFunctions(elements, left);
  translateParts();
}

/** Ends every pass, as these see what the texts of the dictionary have left. */
function runHighPriorityFunctions(roots: (Document | Element)[], left: LeftTexts): void {
  applyMarkupRules(roots, left.english);
  const kudos = document.getElementById('kudos');
  const isNew = kudos && !kudos.dataset.kudosObserverAttached;
  if (isNew && roots.some((root) => root.contains(kudos))) translateKudosSection();
  handleTrailingPunctuation(left.marks);
  reformatDates(roots);
}

/** Looks for its parts in the whole page. */
function translateParts(): void {
  const { currentPageType } = pageConfig;
  if (!FeatureSet.enable_ui_trans || !currentPageType) return;
  translateHeadingTags();
  translatePageParts(currentPageType);
  if (['tag_sets_new', 'collections_dashboard_common'].includes(currentPageType)) {
    reorderCategoryCheckboxes();
  }
}

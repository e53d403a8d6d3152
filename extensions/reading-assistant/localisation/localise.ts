import { FeatureSet } from '../core/feature-switches.ts';
import { reorderCategoryCheckboxes } from './category-order.ts';
import type { PageFollower } from './document-watcher.ts';
import { transTitle } from './document-title.ts';
import { translateHeadingTags } from './heading-tags.ts';
import { applyMarkupRules } from './markup-rules.ts';
import { pageConfig, updatePageConfig } from './page-config.ts';
import { translateKudosSection, translatePageParts } from './page-translators/page-translators.ts';
import { transBySelector } from './selector-rules.ts';
import { reformatDates } from './site-dates.ts';
import { hasLetters } from './text-lookup.ts';
import { handleTrailingPunctuation } from './trailing-punctuation.ts';
import { traverseNode } from './tree-walk.ts';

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
  transBySelector(document);
  const english = traverseNode(document.body);
  runHighPriorityFunctions(document, english);
  translateParts();
}

/** Does so for new or changed content. */
function localiseContent(root: Element): void {
  if (!FeatureSet.enable_ui_trans) return;
  // The site's script marks more than a hundred links of a listing, most of them long in Chinese: in
  // such an element only labels can be left.
  const hasEnglish = hasLetters(root.textContent);
  const english = traverseNode(root);
  if (!hasEnglish) return;
  transBySelector(root);
  runHighPriorityFunctions(root, english);
}

/** Does what needs no other part of the page, which may still be on its way. */
export function localiseAlone(part: Element): void {
  const english = traverseNode(part);
  transBySelector(part);
  applyMarkupRules(part, english);
  handleTrailingPunctuation(part);
  reformatDates(part);
}

/** Ends every pass, as these see what the texts of the dictionary have left. */
function runHighPriorityFunctions(root: Document | Element, english: string): void {
  applyMarkupRules(root, english);
  const kudos = document.getElementById('kudos');
  if (kudos && root.contains(kudos) && !kudos.dataset.kudosObserverAttached) {
    translateKudosSection();
  }
  handleTrailingPunctuation(root);
  reformatDates(root);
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

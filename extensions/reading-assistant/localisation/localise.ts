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
import { handleTrailingPunctuation } from './trailing-punctuation.ts';
import { traverseNode } from './tree-walk.ts';

/** Where the page translators find what they are for. */
const TRANSLATED_PARTS = '#modal, #main, #tos_prompt';

/** Keeps the page in Chinese while the site changes it. */
export const localisation: PageFollower = { onNavigation: localisePage, onChange: localiseContent };

/** Puts the whole page into Chinese, unless readers have switched that off. */
export function localisePage(): void {
  updatePageConfig();
  if (!FeatureSet.enable_ui_trans || !pageConfig.currentPageType) return;
  transTitle();
  transBySelector(document);
  const english = traverseNode(document.body);
  runHighPriorityFunctions(document, english);
}

/** Does so for new or changed content. */
function localiseContent(root: Element): void {
  if (!FeatureSet.enable_ui_trans) return;
  const english = traverseNode(root);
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
  translateHeadingTags();
  reformatDates(root);
  if (root instanceof Document || root.closest(TRANSLATED_PARTS)) translateParts();
}

function translateParts(): void {
  const { currentPageType } = pageConfig;
  if (!currentPageType) return;
  translatePageParts(currentPageType);
  if (['tag_sets_new', 'collections_dashboard_common'].includes(currentPageType)) {
    reorderCategoryCheckboxes();
  }
}

/*
 * Translates the browser tab's title: the page's whole texts come first, then the title entries,
 * then patterns. Without a match it stays. pageConfig must be current beforehand.
 */
import { I18N } from './dictionary/index.ts';
import { pageConfig } from './page-config.ts';
import { applyFirstPattern } from './text-lookup.ts';

export function transTitle(): void {
  const { static: texts, regexp } = I18N['zh-CN'].title;
  const { title } = document;
  const entry = pageConfig.staticDict.get(title) || new Map(Object.entries(texts)).get(title);
  const result = entry || applyFirstPattern(title, [...regexp, ...pageConfig.regexpRules]);
  if (result) document.title = result;
}

/*
 * Translates two headings that contain a help link by changing the text nodes beside it, so the
 * link element survives. The first heading is marked when done; the second needs no mark, because
 * its Chinese text no longer contains "Found".
 */
import { isLocalised, markUntilRefilled } from '../localised-mark.ts';
import { findHeading } from './find-heading.ts';

/** The help link within it stays. */
export function translateTagSetsHeading(): void {
  const heading = findHeading('h2:has(a[href="/help/tagset-about.html"])');
  if (!heading || isLocalised(heading)) return;
  const { firstChild, lastChild } = heading;
  if (firstChild instanceof Text) firstChild.data = ' AO3 中的标签集 ';
  if (lastChild instanceof Text) lastChild.data = '';
  markUntilRefilled(heading);
}

/** "1,318 Found", before a help link. */
export function translateFoundResultsHeading(): void {
  const text = findHeading('h3:has(a[href*="-search-results-help.html"])')?.firstChild;
  // "1,318 Found" gives the count "1,318", comma included; a missing heading or another first node
  // gives none.
  const [, count] = (text instanceof Text && /([\d,]+)\s+Found/.exec(text.data)) || [];
  if (text && count) text.nodeValue = `找到 ${count} 条结果 `;
}

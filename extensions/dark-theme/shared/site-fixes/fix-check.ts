import { removeCSSComments } from '../css-text.ts';
import { getTokenExclusionRanges, getTokensExcluding } from '../text-search.ts';
import { parseDynamicThemeFixes } from './vocabularies.ts';

/**
 * Tells the writer of a text of fixes what would get lost in it; null when nothing would. It serves
 * all four files: they share their form, and "CSS" means the same wherever it is a command.
 */
export function findFixFault(text: string): string | null {
  const fixes = parseDynamicThemeFixes(text);
  if (fixes.length === 0) {
    return 'There is no fix in this text. It needs a site and a command, such as INVERT.';
  }
  if (fixes.some(({ url }) => url.length === 0)) {
    return 'A fix has no site above its first command.';
  }
  const unclosed = fixes.find(({ css }) => css && lacksClosingBrace(css));
  return unclosed ? `The CSS for ${unclosed.url[0]} lacks a closing brace.` : null;
}

function lacksClosingBrace(cssText: string): boolean {
  const text = removeCSSComments(cssText);
  let depth = 0;
  for (const brace of getTokensExcluding(text, /[{}]/g, getTokenExclusionRanges(text))) {
    // A closing brace too many closes nothing that follows.
    depth = brace.text === '{' ? depth + 1 : Math.max(0, depth - 1);
  }
  return depth > 0;
}

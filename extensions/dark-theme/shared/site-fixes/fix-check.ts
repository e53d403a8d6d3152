import { formatCSS, removeCSSComments } from '../css-text.ts';
import { getTokenExclusionRanges, getTokensExcluding } from '../text-search.ts';
import type { DevToolsConfigType } from '../ui-data.ts';
import { commandPattern } from './format.ts';
import { isKnownCommand, parseDynamicThemeFixes } from './vocabularies.ts';

/** Tells the writer of a text of fixes what would get lost in it; null when nothing would. */
export function findFixFault(type: DevToolsConfigType, text: string): string | null {
  // All four files share their form, and "CSS" means the same wherever it is a command.
  const fixes = parseDynamicThemeFixes(text);
  if (fixes.length === 0) {
    return 'There is no fix in this text. It needs a site and a command, such as INVERT.';
  }
  if (fixes.some(({ url }) => url.length === 0)) {
    return 'A fix has no site above its first command.';
  }
  const commands = text.replaceAll('\r', '').match(commandPattern) ?? [];
  const unknown = commands.find((name) => !isKnownCommand(type, name));
  if (unknown) return `${unknown} is no fix that this list can hold.`;
  const unclosed = fixes.find(({ css }) => css && lacksClosingBrace(css));
  if (unclosed) return `The CSS for ${unclosed.url[0]} lacks a closing brace.`;
  const idle = fixes.find(({ css }) => css && !formatCSS(css));
  return idle ? `The CSS for ${idle.url[0]} has no selector with a declaration.` : null;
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

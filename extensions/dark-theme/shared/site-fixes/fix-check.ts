/*
 * Looks for what the lenient parser would drop or misread silently, and returns one message for
 * the writer. The text is cut into blocks at its separators, and the first block with a fault
 * decides. Within a block the checks build on each other: names are compared after a site and a
 * command are known to be there, and the CSS comes last.
 */
import { formatCSS, removeCSSComments } from '../css-text.ts';
import { getTokenExclusionRanges, getTokensExcluding } from '../text-search.ts';
import type { DevToolsConfigType } from '../ui-data.ts';
import { commandPattern, separatorPattern } from './format.ts';
import { isKnownCommand, parseDynamicThemeFixes } from './vocabularies.ts';

/** Tells the writer of a text of fixes what would get lost in it; null when nothing would. */
export function findFixFault(type: DevToolsConfigType, text: string): string | null {
  const blocks = text.replaceAll('\r', '').split(separatorPattern).filter(hasText);
  // With a global pattern, `match` starts from the top each time, while `test` would carry its
  // position from one block to the next.
  if (!blocks.some((block) => block.match(commandPattern))) {
    return 'There is no fix in this text. It needs a site and a command, such as INVERT.';
  }
  return blocks.map((block) => findBlockFault(type, block)).find((fault) => fault !== null) ?? null;
}

function findBlockFault(type: DevToolsConfigType, block: string): string | null {
  const lines = block.split('\n').filter(hasText);
  // A command counts at the very start of a line, so " CSS" below INVERT would be read as one more
  // selector.
  const padded = lines.find((line) => /^\s/.test(line) && isKnownCommand(type, line.trim()));
  if (padded) return `${padded.trim()} is no command with a blank before it.`;

  // All four files share their form, and "CSS" means the same wherever it is a command.
  const [fix] = parseDynamicThemeFixes(block);
  if (!fix) return `The fix for ${lines[0]?.trim()} has no command, such as INVERT.`;
  const [site] = fix.url;
  if (site === undefined) return 'A fix has no site above its first command.';

  const commands: string[] = block.match(commandPattern) ?? [];
  const unknown = commands.find((name) => !isKnownCommand(type, name));
  if (unknown) return `${unknown} is no fix that this list can hold.`;
  // A name whose first place is an earlier one is a repeat. When read, its later value would
  // replace the earlier one whole.
  const repeated = commands.find((name, index) => commands.indexOf(name) !== index);
  if (repeated) return `${repeated} stands twice in the fix for ${site}.`;

  if (!fix.css) return null;
  if (lacksClosingBrace(fix.css)) return `The CSS for ${site} lacks a closing brace.`;
  return formatCSS(fix.css) ? null : `The CSS for ${site} has no selector with a declaration.`;
}

function hasText(text: string): boolean {
  return text.trim() !== '';
}

function lacksClosingBrace(cssText: string): boolean {
  const text = removeCSSComments(cssText);
  // "p { color: red } }" and then "a { color: blue" count 1, 0, 0, 1. Without the floor at 0 the
  // end would be 0 and the open rule would go unnoticed.
  let depth = 0;
  for (const brace of getTokensExcluding(text, /[{}]/g, getTokenExclusionRanges(text))) {
    // A closing brace too many closes nothing that follows.
    depth = brace.text === '{' ? depth + 1 : Math.max(0, depth - 1);
  }
  return depth > 0;
}

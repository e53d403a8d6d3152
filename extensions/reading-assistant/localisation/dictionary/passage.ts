import { escapePattern } from '../../core/escape-pattern.ts';

/**
 * Matches a long text by how it begins and ends, whatever stands between: the site changes a few words
 * now and then. Markup at either end is part of the text; blanks may vary.
 */
export function passage(begin: string, end: string): RegExp {
  return new RegExp(String.raw`^\s*${toSource(begin)}.*${toSource(end)}\s*$`, 's');
}

function toSource(text: string): string {
  return escapePattern(text).replace(/\s+/g, String.raw`\s+`);
}

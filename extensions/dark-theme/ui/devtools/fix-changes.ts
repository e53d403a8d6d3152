import {
  commandPattern,
  parseArray,
  separator,
  separatorPattern,
} from '../../shared/site-fixes/format.ts';

/** The sites of the fixes that the old text lacks. */
export function getChangedSites(oldText: string, newText: string): string[][] {
  const oldFixes = new Set(splitFixes(oldText));
  return splitFixes(newText)
    .filter((fix) => !oldFixes.has(fix))
    .map(getSites);
}

/** Brings a draft that was begun with the old text up to date. */
export function takeOverChanges(draft: string, oldText: string, newText: string): string {
  const changedSites = new Set(
    [...getChangedSites(oldText, newText), ...getChangedSites(newText, oldText)].map(String),
  );
  const isChanged = (fix: string) => changedSites.has(String(getSites(fix)));
  return [
    ...splitFixes(draft).filter((fix) => !isChanged(fix)),
    ...splitFixes(newText).filter(isChanged),
  ].join(separator);
}

/** Drafts can hold fixes that are not written to their end. */
function splitFixes(text: string): string[] {
  return text
    .split(separatorPattern)
    .filter((fix) => fix.trim())
    .map((fix) => `${fix.trim()}\n`);
}

function getSites(fix: string): string[] {
  return parseArray(fix.split(commandPattern)[0]!);
}

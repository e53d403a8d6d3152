import type { PageType } from '../page-type.ts';

/** Puts those parts of the page into Chinese that take more than the dictionary's rules. */
export function translatePageParts(_pageType: PageType): void {}

/** The site replaces the list of kudos when a reader leaves some. */
export function translateKudosSection(): void {}

/** For a text that begins "You can nominate up to". */
export function translateNominationRule(text: string): string {
  return text;
}

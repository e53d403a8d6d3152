import { ADOPTED_OVERRIDE_SELECTOR, OWN_CLASS } from '../marks.ts';

/** Whether a sheet belongs to a style element of ours. */
export function isOwnSheet({ ownerNode }: StyleSheet): boolean {
  return ownerNode instanceof Element && ownerNode.classList.contains(OWN_CLASS);
}

/** Whether an adopted sheet is one of ours, be it of an earlier copy of this script. */
export function isOwnAdoptedSheet(sheet: CSSStyleSheet): boolean {
  try {
    const firstRule = sheet.cssRules[0] as Partial<CSSStyleRule> | undefined;
    return Boolean(firstRule?.selectorText?.startsWith(ADOPTED_OVERRIDE_SELECTOR));
  } catch {
    // Until the text that a page gives to `replace` has been read, nobody may ask for the rules.
    return false;
  }
}

export function createOwnAdoptedSheet(): CSSStyleSheet {
  const sheet = new CSSStyleSheet({ media: 'screen' });
  writeOwnAdoptedSheet(sheet, '');
  return sheet;
}

export function writeOwnAdoptedSheet(sheet: CSSStyleSheet, css: string): void {
  sheet.replaceSync(`${ADOPTED_OVERRIDE_SELECTOR} {}\n${css}`);
}

// Runs in the page's own world: keeps the rules that scripts write into a sheet, as long as nobody has
// read them. The browser does not tell all that they hold, and no element has their text.
import { hidesDeclarations } from '../source/hiding-rules.ts';

const texts = new WeakMap<CSSStyleSheet, Set<string>>();

/** For a text that takes the place of all others of its sheet. */
export function keepWholeText(sheet: CSSStyleSheet, text: unknown): void {
  texts.delete(sheet);
  keepGivenText(sheet, text);
}

export function keepGivenText(sheet: CSSStyleSheet, text: unknown): void {
  if (typeof text !== 'string' || !hidesDeclarations(text)) return;
  const others = texts.get(sheet);
  if (others) others.add(text);
  else texts.set(sheet, new Set([text]));
}

export function takeGivenTexts(sheet: CSSStyleSheet): string {
  const given = [...(texts.get(sheet) ?? [])].join('\n');
  texts.delete(sheet);
  return given;
}

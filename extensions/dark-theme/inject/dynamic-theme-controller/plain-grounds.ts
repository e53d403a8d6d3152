import { modifyBackgroundColor } from '../../shared/colors/modify.ts';
import { parseColorWithCache } from '../../shared/colors/parse.ts';
import type { ThemeRecord } from '../../shared/settings.ts';
import { iterateShadowHosts } from '../dom/shadow-hosts.ts';

/**
 * Gives a style by which all that has a ground keeps one: without it, the text of an open menu or dialog
 * would stand on that of the page.
 */
export function getPlainGrounds(theme: ThemeRecord): string {
  const elements = Array.from(document.querySelectorAll('body *'));
  iterateShadowHosts(document, ({ shadowRoot }) => {
    elements.push(...shadowRoot.querySelectorAll('*'));
  });
  const rules = new Map<string, string>();
  for (const element of elements) {
    const ground = parseColorWithCache(getComputedStyle(element).backgroundColor);
    if (ground?.a) rules.set(getSelector(element), modifyBackgroundColor(ground, theme));
  }
  const css = Array.from(rules, ([selector, color]) => {
    return `${selector} { background-color: ${color} !important }`;
  });
  // Of important rules, those of the first layer win.
  return `@layer {\n${css.join('\n')}\n}\n`;
}

/** Elements of the same kind that come later match it, too. */
function getSelector({ localName, classList }: Element): string {
  const name = [localName, ...classList].map((part) => CSS.escape(part)).join('.');
  return classList.length > 0 ? name : `${name}:not([class])`;
}

import { ignoredMedia } from '../../dom/css-rules.ts';
import { iterateShadowHosts } from '../../dom/shadow-hosts.ts';
import { OWN_CLASS } from '../marks.ts';
import type { StyleElement } from '../types.ts';

/** To look at each of our own styles would take a small frame longer than all else here. */
export const PAGE_STYLE_SELECTOR = `style:not(.${OWN_CLASS}), link[rel*="stylesheet" i]:not([disabled])`;

const EXTENSION_PROTOCOL = 'moz-extension://';

/** Another extension's styles, which readers write themselves. */
const USER_STYLE_CLASS = 'stylus';

let ignoredCSSURLs: readonly string[] = [];

/** Sets the addresses of style sheets that the site's fix leaves alone. */
export function setIgnoredCSSURLs(patterns: readonly string[]): void {
  ignoredCSSURLs = patterns;
}

/** A pattern is a part of an address: its beginning with "^" before it, its end with "$" behind. */
function shouldIgnoreCSSURL(url: string): boolean {
  if (!url) return false;
  return ignoredCSSURLs.some((pattern) => {
    if (pattern.startsWith('^')) return url.startsWith(pattern.slice(1));
    if (pattern.endsWith('$')) return url.endsWith(pattern.slice(0, -1));
    return url.includes(pattern);
  });
}

/** Whether a node is a style of the page that can show on a screen. */
export function shouldManageStyle(node: Node): node is StyleElement {
  return (
    isStyleElement(node) &&
    !node.classList.contains(OWN_CLASS) &&
    !node.classList.contains(USER_STYLE_CLASS) &&
    isForScreen(node)
  );
}

/** A script can give another medium to the sheet alone. */
function isForScreen({ media, sheet }: StyleElement): boolean {
  return (
    !ignoredMedia.includes(media.toLowerCase()) ||
    (sheet !== null && !ignoredMedia.includes(sheet.media.mediaText))
  );
}

function isStyleElement(node: Node): node is StyleElement {
  if (node instanceof HTMLStyleElement || node instanceof SVGStyleElement) return true;
  return (
    node instanceof HTMLLinkElement &&
    node.rel.toLowerCase().includes('stylesheet') &&
    node.href !== '' &&
    !node.disabled &&
    !node.href.startsWith(EXTENSION_PROTOCOL) &&
    !shouldIgnoreCSSURL(node.href)
  );
}

/** Gives the styles below a node, or the node itself, those in shadow trees last. */
export function getManageableStyles(node: Node): StyleElement[] {
  const styles = getStylesInTree(node);
  iterateShadowHosts(node, ({ shadowRoot }) => styles.push(...getStylesInTree(shadowRoot)));
  return styles;
}

/** Leaves out what is in shadow trees. */
export function getStylesInTree(root: Node): StyleElement[] {
  if (root instanceof Element && shouldManageStyle(root)) return [root];
  const canHaveStyles =
    root instanceof Element || root instanceof Document || root instanceof DocumentFragment;
  if (!canHaveStyles) return [];
  return Array.from(root.querySelectorAll<StyleElement>(PAGE_STYLE_SELECTOR)).filter(
    shouldManageStyle,
  );
}

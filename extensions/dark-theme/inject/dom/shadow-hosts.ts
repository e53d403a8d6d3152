import { PageEvent } from '../dynamic-theme/marks.ts';
import { askPageWorld } from './page-world.ts';

export type OpenShadowHost = Element & { readonly shadowRoot: ShadowRoot };

/** A browser add-on's key hints: a shadow tree that the page neither knows nor styles. */
const IGNORED_HOST_CLASS = 'surfingkeys_hints_host';

/**
 * Looking at an element costs a content script ten times as much as a script in the page's world, but
 * asking that one isn't free either.
 */
const MANY_ELEMENTS = 100;

/** Leaves out the most frequent elements of those that can't have a shadow root. */
const CANDIDATE_SELECTOR = `:not(html, head, title, meta, link, style, script, a, b, i, br, img, ul, li,
  tr, td, input, button, label, path)`;

/** Visits every element with an open shadow root from `root` down, in and below shadow trees too. */
export function iterateShadowHosts(
  root: Node | null | undefined,
  iterator: (host: OpenShadowHost) => void,
): void {
  if (!isParentNode(root)) return;
  const isLarge = root.querySelectorAll(CANDIDATE_SELECTOR).length >= MANY_ELEMENTS;
  const hosts = (isLarge && askForShadowHosts(root)) || findShadowHosts(root);
  hosts.forEach(iterator);
}

/** Gives nothing when nobody answers. */
function askForShadowHosts(root: ParentNode): OpenShadowHost[] | null {
  const hosts = askPageWorld(PageEvent.findShadowHosts, PageEvent.shadowHostsFound, root);
  return Array.isArray(hosts) ? Array.from<unknown>(hosts).filter(isOpenShadowHost) : null;
}

export function findShadowHosts(root: ParentNode): OpenShadowHost[] {
  const hosts: OpenShadowHost[] = [];
  const visit = (element: Element): void => {
    if (!isOpenShadowHost(element) || element.classList.contains(IGNORED_HOST_CLASS)) return;
    hosts.push(element, ...findShadowHosts(element.shadowRoot));
  };
  if (root instanceof Element) visit(root);
  // Half the time of a tree walker.
  for (const element of root.querySelectorAll(CANDIDATE_SELECTOR)) visit(element);
  return hosts;
}

function isOpenShadowHost(value: unknown): value is OpenShadowHost {
  return value instanceof Element && value.shadowRoot !== null;
}

function isParentNode(node: Node | null | undefined): node is Node & ParentNode {
  return node instanceof Element || node instanceof Document || node instanceof DocumentFragment;
}

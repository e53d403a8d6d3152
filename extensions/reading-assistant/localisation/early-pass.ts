/**
 * Puts a page into Chinese while it is still arriving, so that nobody sees it change. A node is
 * complete once something follows it or one of the elements around it.
 */
import { FeatureSet } from '../core/feature-switches.ts';
import { showPage } from '../page-curtain.ts';
import { initGlobalStyles } from '../core/page-styles.ts';
import { localiseAlone } from './localise.ts';
import { isIgnored } from './matching-elements.ts';
import { pageConfig, updatePageConfig } from './page-config.ts';
import { traverseNode } from './tree-walk.ts';

export function startEarlyPass(): void {
  if (!FeatureSet.enable_ui_trans || window.top !== window.self) return showPage();
  const finished = new WeakSet<Node>();
  let arriving: HTMLElement | undefined;

  const observer = new MutationObserver(followParser);
  observer.observe(document, { childList: true, subtree: true });
  document.addEventListener('DOMContentLoaded', stop, { once: true });
  followParser();

  function followParser(): void {
    if (!prepareArrivingPage()) return;
    if (pageConfig.currentPageType) {
      arriving?.style.removeProperty('opacity');
      arriving = localiseFinished(document.body, finished);
      arriving?.style.setProperty('opacity', '0');
    }
    showPage();
  }

  function stop(): void {
    observer.disconnect();
    arriving?.style.removeProperty('opacity');
  }
}

/** Styles the page and finds its type; false while too little of it is there. */
export function prepareArrivingPage(): boolean {
  // Menus and headings come before it or begin it; it also tells the page's type.
  if (!document.getElementById('main')) return false;
  // After the site's own styles and before the page is shown, so that nothing moves later.
  initGlobalStyles();
  if (!pageConfig.currentPageType) updatePageConfig();
  return true;
}

/** Gives the element whose text is still on its way, if that is the site's. */
function localiseFinished(body: HTMLElement, finished: WeakSet<Node>): HTMLElement | undefined {
  let open = body;
  for (;;) {
    // What people wrote can be a whole book, and has nothing in it to put into Chinese.
    if (open.matches(pageConfig.commonIgnoreSelectors)) return undefined;
    for (let node = open.lastChild?.previousSibling; node; node = node.previousSibling) {
      if (finished.has(node)) break;
      finished.add(node);
      if (node instanceof Element) localiseAlone(node);
      else if (node instanceof Text) traverseNode(node);
    }
    if (!(open.lastChild instanceof HTMLElement)) break;
    open = open.lastChild;
  }
  const isArriving = open.lastChild instanceof Text && /\S/.test(open.lastChild.data);
  return isArriving && !isIgnored(open, pageConfig.ignoreSelectors) ? open : undefined;
}

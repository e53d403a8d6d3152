/**
 * Puts a page into Chinese while it is still arriving, so that nobody sees it change. A node is
 * complete once something follows it or one of the elements around it.
 */
import { FeatureSet } from '../core/feature-switches.ts';
import { showPage } from '../page-curtain.ts';
import { initGlobalStyles } from '../core/page-styles.ts';
import { localiseArrived } from './localise.ts';
import { markLocalised, unmarkLocalised } from './localised-mark.ts';
import { isIgnored } from './matching-elements.ts';
import { pageConfig, updatePageConfig } from './page-config.ts';
import { REWRITTEN_PARTS } from './page-translators/page-translators.ts';

/** Only the whole sentence tells what becomes of it. */
const SENTENCES = 'p, h1, h2, h3, h4, h5, h6, dt, label, a, button, option';

export function startEarlyPass(): void {
  if (!FeatureSet.enable_ui_trans || window.top !== window.self) return showPage();
  const finished = new WeakSet<Node>();
  let unfinishedPart: HTMLElement | undefined;

  const observer = new MutationObserver(followParser);
  observer.observe(document, { childList: true, subtree: true });
  document.addEventListener('DOMContentLoaded', stop, { once: true });
  followParser();

  function followParser(): void {
    if (!prepareArrivingPage()) return;
    if (pageConfig.currentPageType) {
      release();
      const arrived: (Element | Text)[] = [];
      unfinishedPart = findArrived(finished, arrived);
      if (unfinishedPart) hold(unfinishedPart);
      localiseArrived(arrived);
    }
    showPage();
  }

  function release(): void {
    if (!unfinishedPart) return;
    unfinishedPart.style.removeProperty('opacity');
    unmarkLocalised(unfinishedPart);
  }

  function stop(): void {
    observer.disconnect();
    release();
  }
}

/** Styles the page and finds its type; false while nothing of it is there. */
export function prepareArrivingPage(): boolean {
  if (!document.body?.firstElementChild) return false;
  // After the site's own styles and before the page is shown, so that nothing moves later.
  initGlobalStyles();
  // Some types show only in the headings.
  updatePageConfig();
  return true;
}

/** Nobody sees it, and no translator touches it, before the rest is there. */
function hold(part: HTMLElement): void {
  part.style.setProperty('opacity', '0');
  markLocalised(part);
}

/**
 * Adds what is complete and has not been so before to `arrived`. Gives the part of the page of which
 * the rest is needed first.
 */
function findArrived(
  finished: WeakSet<Node>,
  arrived: (Element | Text)[],
): HTMLElement | undefined {
  let open = document.body;
  for (;;) {
    // What people wrote can be a whole book, and has nothing in it to put into Chinese.
    if (open.matches(pageConfig.commonIgnoreSelectors)) return undefined;
    // Of what is shown already, nothing goes again.
    const isShown = open.firstChild !== null && finished.has(open.firstChild);
    if (!isShown && isNeededWhole(open)) return open;
    for (let node = open.lastChild?.previousSibling; node; node = node.previousSibling) {
      if (finished.has(node)) break;
      finished.add(node);
      if (node instanceof Element || node instanceof Text) arrived.push(node);
    }
    if (!(open.lastChild instanceof HTMLElement)) return undefined;
    open = open.lastChild;
  }
}

function isNeededWhole(element: Element): boolean {
  if (element.matches(`${SENTENCES}, ${REWRITTEN_PARTS}`)) return true;
  const texts = [...element.childNodes].filter((node) => node instanceof Text);
  return (
    texts.some(({ data }) => /\S/.test(data)) && !isIgnored(element, pageConfig.ignoreSelectors)
  );
}

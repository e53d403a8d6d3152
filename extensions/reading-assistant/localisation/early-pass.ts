/**
 * Puts a page into Chinese while it is still arriving, so that nobody sees it change. A node is
 * complete once something follows it or one of the elements around it.
 */
import { followArrivingPage, waitForPage } from '../core/arriving-page.ts';
import { FeatureSet } from '../core/feature-switches.ts';
import { initGlobalStyles } from '../core/page-styles.ts';
import { hide, show, showPage } from '../page-curtain.ts';
import { localiseArrived } from './localise.ts';
import { markLocalised, unmarkLocalised } from './localised-mark.ts';
import { isIgnored } from './matching-elements.ts';
import { pageConfig, updatePageConfig } from './page-config.ts';
import { REWRITTEN_PARTS } from './page-translators/page-translators.ts';

/** Only the whole sentence tells what becomes of it. */
const SENTENCES = 'p, h1, h2, h3, h4, h5, h6, dt, label, a, button, option';
const NEEDED_WHOLE = `${SENTENCES}, ${REWRITTEN_PARTS}`;

export function startEarlyPass(): void {
  if (!FeatureSet.enable_ui_trans || window.top !== window.self) return showPage();
  const finished = new WeakSet<Node>();
  let unfinishedPart: HTMLElement | undefined;

  followArrivingPage(followParser);
  void waitForPage().then(release);

  function followParser(): void {
    if (!prepareArrivingPage()) return;
    if (pageConfig.currentPageType) {
      release();
      const arrived: (Element | Text)[] = [];
      unfinishedPart = findArrived(finished, arrived);
      if (unfinishedPart) hold(unfinishedPart);
      if (arrived.length > 0) localiseArrived(arrived);
    }
    showPage();
  }

  function release(): void {
    if (!unfinishedPart) return;
    show(unfinishedPart);
    unmarkLocalised(unfinishedPart);
  }
}

/**
 * Styles the page and finds its type; false while nothing of it is there. Runs for each piece of it, so
 * it must not search the whole page.
 */
export function prepareArrivingPage(): boolean {
  if (!document.body?.firstElementChild) return false;
  // After the site's own styles and before the page is shown, so that nothing moves later.
  initGlobalStyles();
  if (!pageConfig.currentPageType) updatePageConfig();
  return true;
}

/** Nobody sees it, and no translator touches it, before the rest is there. */
function hold(part: HTMLElement): void {
  hide(part);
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
    // Of what is shown already, nothing goes again.
    const isShown = open.firstChild !== null && finished.has(open.firstChild);
    if (!isShown && open.matches(NEEDED_WHOLE)) return open;
    // What people wrote can be a whole book, and has nothing in it to put into Chinese.
    if (open.matches(pageConfig.commonIgnoreSelectors)) return undefined;
    if (!isShown && isSentence(open)) return open;
    for (let node = open.lastChild?.previousSibling; node; node = node.previousSibling) {
      if (finished.has(node)) break;
      finished.add(node);
      if (node instanceof Element || node instanceof Text) arrived.push(node);
    }
    if (!(open.lastChild instanceof HTMLElement)) return undefined;
    open = open.lastChild;
  }
}

/** Some stand in the elements of lists and tables. */
function isSentence(element: Element): boolean {
  const texts = [...element.childNodes].filter((node) => node instanceof Text);
  return (
    texts.some(({ data }) => /\S/.test(data)) && !isIgnored(element, pageConfig.ignoreSelectors)
  );
}

/** Folds or hides the entries of lists that the reader's rules block. */
import { followArrivingPage } from '../../core/arriving-page.ts';
import { createElement } from '../../core/create-element.ts';
import { createIcon } from '../../core/icons.ts';
import { initGlobalStyles } from '../../core/page-styles.ts';
import { keepInPlace } from '../../core/reading-place.ts';
import { Setting } from '../../core/setting.ts';
import { debounce } from '../../core/timing.ts';
import type { PageFollower } from '../../localisation/document-watcher.ts';
import { markLocalised } from '../../localisation/localised-mark.ts';
import { getBlockReason } from './block-reason.ts';
import { BlockerCache, updateBlockerCache } from './compiled-rules.ts';
import { blockerRows } from './stored-settings.ts';
import { extractWorkData } from './work-data.ts';

/** Several rules often change at a time. */
const judgeAnewSoon = debounce(() => refreshBlocker(), 0);

export const blockerSettings = blockerRows.map(
  ({ key, fallback, accept }) => new Setting(key, fallback, accept, judgeAnewSoon),
);

const PASSED = 'ao3-blocker-processed';
const HIDDEN = 'ao3-blocker-hidden';
const FOLDED = 'ao3-blocker-work';
const OPENED = 'ao3-blocker-unhide';
const CUT = 'ao3-blocker-cut';

/** Why entries are folded or hidden at present. */
const reasons = new WeakMap<Element, string>();

const UNJUDGED = `li.blurb:not(.${PASSED}, .${HIDDEN}, .${FOLDED})`;

/** After the site has added entries; those that were judged stay as they are. */
export function checkWorksSynchronously(): void {
  if (!BlockerCache.enabled) return;
  for (const blurb of document.querySelectorAll(UNJUDGED)) judge(blurb);
}

/** Judges a list while it is still arriving, so that nobody sees first what is to be folded. */
export function startEarlyBlocking(): void {
  updateBlockerCache();
  if (!BlockerCache.enabled || window.top !== window.self) return;
  followArrivingPage(judgeArrived);
}

function judgeArrived(): void {
  for (const blurb of document.querySelectorAll(UNJUDGED)) {
    // It is complete once something follows it.
    if (!blurb.nextSibling) continue;
    initGlobalStyles();
    judge(blurb);
  }
}

export const scanAllWorks = checkWorksSynchronously;

/** The site adds entries one by one. */
const checkSoon = debounce(checkWorksSynchronously, 200);

/** Judges what the site adds after the page has loaded. */
export const blocker: PageFollower = {
  onNavigation: scanAllWorks,
  onChange(root) {
    if (root.matches('.blurb') || root.querySelector('li.blurb')) checkSoon();
  },
};

/**
 * Judges all entries by the rules as they are stored now. Only those change whose verdict does: each
 * of them is put into Chinese anew. "incremental" leaves blocked ones alone: a rule was added.
 */
export function refreshBlocker(mode: 'full' | 'incremental' = 'full'): void {
  updateBlockerCache();
  const blurbs = [...document.querySelectorAll('li.blurb')];
  const firstOnScreen = blurbs.find((blurb) => blurb.getBoundingClientRect().bottom > 0);
  keepInPlace(firstOnScreen, () => {
    for (const blurb of blurbs) {
      if (!BlockerCache.enabled) unblockSingleBlurb(blurb);
      else if (mode === 'full' || !reasons.has(blurb)) judge(blurb);
    }
  });
}

function judge(blurb: Element): void {
  const reason = getBlockReason(extractWorkData(blurb));
  const mark = BlockerCache.showReasons ? FOLDED : HIDDEN;
  if (reason !== null && reasons.get(blurb) === reason && blurb.classList.contains(mark)) return;
  unblockSingleBlurb(blurb);
  if (reason === null) blurb.classList.add(PASSED);
  else executeBlocking(blurb, reason);
}

export function executeBlocking(blurb: Element, reason: string): void {
  // The site has hidden it: it is judged when it shows.
  if (getComputedStyle(blurb).display === 'none') return;
  reasons.set(blurb, reason);
  if (!BlockerCache.showReasons) {
    blurb.classList.add(HIDDEN);
    return;
  }
  const cut = createElement('div', { className: CUT }, ...blurb.childNodes);
  blurb.classList.add(FOLDED);
  blurb.replaceChildren(createFold(blurb, reason), cut);
}

function createFold(blurb: Element, reason: string): HTMLElement {
  const note = createElement('span', { className: 'ao3-blocker-note' }, `屏蔽原因: ${reason}`);
  const toggle = createElement(
    'div',
    { className: 'ao3-blocker-toggle', role: 'button', tabIndex: 0, ariaLabel: '显示被屏蔽的作品' },
    createIcon('visibilityOn'),
  );
  toggle.ariaExpanded = 'false';
  const press = (event: Event): void => {
    event.preventDefault();
    event.stopPropagation();
    const isOpen = blurb.classList.toggle(OPENED);
    toggle.ariaExpanded = String(isOpen);
    toggle.replaceChildren(createIcon(isOpen ? 'visibilityOff' : 'visibilityOn'));
  };
  toggle.addEventListener('click', press);
  toggle.addEventListener('keydown', (event) => {
    if (event.key === 'Enter' || event.key === ' ') press(event);
  });
  const fold = createElement('div', { className: 'ao3-blocker-fold' }, note, toggle);
  // The dictionary would translate the tags in it.
  markLocalised(fold);
  return fold;
}

export function unblockSingleBlurb(blurb: Element): void {
  // Entries of bookmarks hold others, with folds of their own.
  const cut = blurb.querySelector(`:scope > .${CUT}`);
  if (cut) blurb.replaceChildren(...cut.childNodes);
  reasons.delete(blurb);
  blurb.classList.remove(PASSED, HIDDEN, FOLDED, OPENED);
}

import { TimeSlicer } from '../core/timing.ts';
import { OWN_PARTS, TRANSLATION_MARKS } from '../core/translation-marks.ts';
import { pageConfig } from './page-config.ts';
import { hasLetters } from './text-lookup.ts';

/** A part of the assistant that keeps up with the page. */
export interface PageFollower {
  /** The site has moved to another address without loading a page. */
  onNavigation(): void;
  /** The site has added or changed something in this element, and perhaps the element itself. */
  onChange(root: Element): void;
  /** All followers have heard of all that the site changed at a time. */
  onChangesEnd?(): void;
}

const OBSERVED: MutationObserverInit = {
  childList: true,
  subtree: true,
  characterData: true,
  attributeFilter: ['value', 'placeholder', 'aria-label', 'data-confirm', 'title', 'class'],
  attributeOldValue: true,
};

/** Tells the followers, in their order, what the site does to the page after it has loaded. */
export function watchUpdate(followers: PageFollower[]): void {
  let address = location.href;
  const changed = new Set<Element>();
  let isScheduled = false;

  const observer = new MutationObserver((records) => {
    if (location.href !== address) {
      address = location.href;
      for (const follower of followers) follower.onNavigation();
    }
    const added = new Set<Node>();
    for (const record of records) {
      // What was put into something new came with it, like a text into the marks of its translation.
      if (added.has(record.target)) continue;
      for (const node of record.addedNodes) added.add(node);
      for (const element of findChanged(record)) changed.add(element);
    }
    if (changed.size === 0 || isScheduled) return;
    isScheduled = true;
    // Other observers of the same change come first: they take marks off what has been refilled.
    queueMicrotask(() => void followChanges());
  });

  async function followChanges(): Promise<void> {
    const roots = findOutermost(changed);
    changed.clear();
    isScheduled = false;
    TimeSlicer.reset();
    for (const root of roots) {
      for (const follower of followers) follower.onChange(root);
      // Nobody needs to follow what the followers write.
      observer.takeRecords();
      await TimeSlicer.yieldIfNeeded();
    }
    for (const follower of followers) follower.onChangesEnd?.();
    observer.takeRecords();
  }

  observer.observe(document.documentElement, OBSERVED);
}

function findChanged(record: MutationRecord): Element[] {
  const target = record.target instanceof Element ? record.target : record.target.parentElement;
  if (!target || target.closest(OWN_PARTS)) return [];
  switch (record.type) {
    case 'attributes':
      return isAttributeOfInterest(target, record) ? [target] : [];
    case 'characterData':
      return pageConfig.characterData && hasLetters(record.target.nodeValue) ? [target] : [];
    case 'childList':
      return [...record.addedNodes].flatMap((node) => {
        if (!(node instanceof Element)) return hasLetters(node.nodeValue) ? [target] : [];
        return node.matches(TRANSLATION_MARKS) ? [] : [node];
      });
  }
}

function isAttributeOfInterest(
  element: Element,
  { attributeName, oldValue }: MutationRecord,
): boolean {
  const value = element.getAttribute(attributeName ?? '');
  if (attributeName !== 'class') return value !== oldValue && hasLetters(value);
  if (element === document.body) return false;
  return getSiteClasses(value) !== getSiteClasses(oldValue);
}

/** The assistant's own classes matter to nothing in the dictionary. */
function getSiteClasses(value: string | null): string {
  const classes = (value ?? '').split(/\s+/);
  return classes.filter((name) => name && !name.startsWith('ao3-')).join(' ');
}

/** Leaves out what has gone again, and what lies in another of the elements. */
function findOutermost(elements: Set<Element>): Element[] {
  return [...elements].filter((element) => {
    let ancestor = element.parentElement;
    while (ancestor && !elements.has(ancestor)) ancestor = ancestor.parentElement;
    return element.isConnected && !ancestor;
  });
}

/**
 * Lets an observer hear of a new head. Pages that write or render themselves anew drop the old one
 * with all that extensions have put into it.
 */
export function observeHeadReplacement(observer: MutationObserver): void {
  observer.observe(document, { childList: true });
  if (document.documentElement) observer.observe(document.documentElement, { childList: true });
}

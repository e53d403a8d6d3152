/** Keeps the page, or a part of it, out of sight until it is in Chinese. */

/** Slow phones need most of it: they would show English first, then the same again in Chinese. */
const LONGEST_WAIT_MS = 1000;

export function hidePage(): void {
  hide(document.documentElement);
  setTimeout(showPage, LONGEST_WAIT_MS);
}

export function showPage(): void {
  show(document.documentElement);
}

/**
 * Clips all of it away. Made invisible, its fields could not take the focus that the site gives them;
 * and after `opacity: 0`, or a style sheet of ours, the browser styles all its elements anew.
 */
export function hide(element: HTMLElement): void {
  element.style.setProperty('clip-path', 'circle(0)', 'important');
}

export function show(element: HTMLElement): void {
  element.style.removeProperty('clip-path');
  // The dictionary knows the site's elements as they came.
  if (element.style.length === 0) element.removeAttribute('style');
}

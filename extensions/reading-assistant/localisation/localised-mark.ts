/** Keeps the dictionary away from what a translator of its own has put into Chinese. */
export const LOCALISED_ATTRIBUTE = 'data-translated-by-custom-function';

export function markLocalised(element: Element): void {
  element.setAttribute(LOCALISED_ATTRIBUTE, 'true');
}

export function unmarkLocalised(element: Element): void {
  element.removeAttribute(LOCALISED_ATTRIBUTE);
}

export function isLocalised(element: Element): boolean {
  return element.hasAttribute(LOCALISED_ATTRIBUTE);
}

/**
 * The site shows one text after the other in the same element: the mark goes as soon as its
 * children change, before anybody looks at the new ones.
 */
export function markUntilRefilled(element: Element): void {
  markLocalised(element);
  const observer = new MutationObserver(() => {
    observer.disconnect();
    unmarkLocalised(element);
  });
  observer.observe(element, { childList: true });
}

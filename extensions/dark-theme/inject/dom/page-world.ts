/**
 * Asks our script in the page's own world, which answers at once by an event. Gives nothing when nobody
 * answers. The page's own scripts can answer too, so the caller has to look at what comes.
 */
export function askPageWorld(question: string, answer: string, subject: unknown): unknown {
  let detail: unknown = null;
  const onAnswer = (event: Event): void => {
    detail = (event as CustomEvent<unknown>).detail;
  };
  document.addEventListener(answer, onAnswer);
  document.dispatchEvent(new CustomEvent(question, { detail: subject }));
  document.removeEventListener(answer, onAnswer);
  return detail;
}

/** Gives an object as the page's scripts have it. What is set through it can do no more than they could. */
export function getPageObject<PageObject extends object>(
  object: PageObject & { wrappedJSObject?: PageObject },
): PageObject {
  return object.wrappedJSObject ?? object;
}

/** The page's own methods, as they are before its scripts or the names of its form fields replace them. */
// oxlint-disable-next-line typescript/unbound-method -- they are called on an element, or its style
const { setAttribute } = getPageObject(window).Element.prototype;
// oxlint-disable-next-line typescript/unbound-method
const { setProperty } = getPageObject(window).CSSStyleDeclaration.prototype;

export function setPageAttribute(element: Element, name: string, value: string): void {
  Reflect.apply(setAttribute, getPageObject(element), [name, value]);
}

export function setPageProperty(
  style: CSSStyleDeclaration,
  name: string,
  value: string,
  priority: string,
): void {
  Reflect.apply(setProperty, getPageObject(style), [name, value, priority]);
}

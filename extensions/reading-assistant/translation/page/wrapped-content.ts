/** What an element says itself has a span of its own once a translation stands beside it. */

/** Gives that span, and makes it if there is none. */
export function wrapContent(element: Element, className: string): Element {
  const known = findChild(element, className);
  if (known) return known;
  const wrapper = document.createElement('span');
  wrapper.className = className;
  wrapper.append(...element.childNodes);
  element.append(wrapper);
  return wrapper;
}

export function unwrap(wrapper: Element): void {
  wrapper.replaceWith(...wrapper.childNodes);
}

export function findChild(element: Element, className: string): Element | undefined {
  return Array.from(element.children).find((child) => child.classList.contains(className));
}

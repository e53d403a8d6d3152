/** What an element says itself has a span of its own once a translation stands beside it. */
import { moveNodes } from '../../core/move-nodes.ts';
import { TranslationClass } from '../../core/translation-marks.ts';

/** Gives that span, and makes it if there is none. */
export function wrapContent(element: Element, className: string): Element {
  const known = findChild(element, className);
  if (known) return known;
  const wrapper = document.createElement('span');
  wrapper.className = className;
  const content = [...element.childNodes];
  element.append(wrapper);
  moveNodes(content, wrapper);
  return wrapper;
}

export function unwrap(wrapper: Element): void {
  moveNodes([...wrapper.childNodes], wrapper.parentNode!, wrapper);
  wrapper.remove();
}

/** Shows a translation below. Whoever copies it with its original needs a break between them. */
export function addTranslation(element: Element, translation: Element): void {
  const lineBreak = document.createElement('br');
  lineBreak.className = TranslationClass.lineStart;
  element.append(lineBreak, translation);
}

export function removeTranslation(element: Element, className: string): void {
  findChild(element, TranslationClass.lineStart)?.remove();
  findChild(element, className)?.remove();
}

export function findChild(element: Element, className: string): Element | undefined {
  return Array.from(element.children).find((child) => child.classList.contains(className));
}

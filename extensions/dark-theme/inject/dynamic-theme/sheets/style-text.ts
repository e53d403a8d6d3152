// What our style elements load is for the page's policy to judge: a mail can hide a tracking picture in a
// value that nobody but the browser can read, such as one put together from custom properties. So their
// texts come in like the page's own. A text that is set by `textContent` is ours, and may load everything.
import { setPageAttribute } from '../../dom/page-world.ts';

type WritableStyle = HTMLStyleElement | SVGStyleElement;

/** Some policies forbid all styles in the page itself, so that nobody can bring any in. Ours have to be. */
let areOwnTextsNeeded = false;

/** Whether our style elements show what the page's policy forbids. */
export function areStylesFreeOfPolicy(): boolean {
  return areOwnTextsNeeded;
}

/** An element that is not in the page yet needs `ensureSheet` when it is. */
export function writeStyleText(style: WritableStyle, css: string): void {
  if (areOwnTextsNeeded) style.textContent = css;
  else style.replaceChildren(css);
  ensureSheet(style);
}

/** For an element that has been put into the page, or moved: its text is judged again. */
export function ensureSheet(style: WritableStyle): void {
  if (style.sheet || !style.isConnected) return;
  areOwnTextsNeeded = true;
  style.textContent = String(style.textContent);
}

/** The same for the style of an element: whatever stands in the text is judged like the page's own. */
export function writeStyleAttribute(
  element: HTMLElement | SVGElement | MathMLElement,
  text: string,
): void {
  setPageAttribute(element, 'style', text);
  if (element.style.length === 0) element.setAttribute('style', text);
}

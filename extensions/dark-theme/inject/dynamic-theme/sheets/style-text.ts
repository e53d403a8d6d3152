// What our style elements load is for the page's policy to judge: a mail can hide a tracking picture in a
// value that nobody but the browser can read, such as one put together from custom properties. So their
// texts come in like the page's own. A text that is set by `textContent` is ours, and may load everything.
import { writeOwnAdoptedSheet } from './own-sheets.ts';
import {
  areStyleElementsForbidden,
  arrangeStandIns,
  createStandIn,
  findStandIn,
  type Root,
} from './stand-in-sheets.ts';

type WritableStyle = HTMLStyleElement | SVGStyleElement;

/** An element that is not in the page yet needs `applyStyle` when it is. */
export function writeStyleText(style: WritableStyle, css: string): void {
  if (areStyleElementsForbidden()) writeStandIn(style, css);
  else style.replaceChildren(css);
}

/** For an element that has been put into the page, or moved. */
export function applyStyle(style: WritableStyle): void {
  if (!style.isConnected) return;
  if (!style.sheet) writeStandIn(style, String(style.textContent));
  if (areStyleElementsForbidden()) arrangeStandIns(style.getRootNode() as Root);
}

function writeStandIn(style: WritableStyle, css: string): void {
  // The page's policy is asked about a text that stays there, each time that the element moves.
  style.textContent = '';
  const standIn = findStandIn(style) ?? createStandIn(style);
  standIn.media.mediaText = style.media;
  writeOwnAdoptedSheet(standIn, css);
}

/** Gives the sheet with the rules of an element. */
export function getSheet(style: WritableStyle): CSSStyleSheet | null {
  return findStandIn(style) ?? style.sheet;
}

export function removeStyle(style: WritableStyle): void {
  writeStyleText(style, '');
  style.remove();
}

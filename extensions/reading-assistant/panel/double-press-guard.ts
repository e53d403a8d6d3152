import { NOTICES_ID } from '../shim/page-notice.ts';

/** Two presses within this time and way are one double press. */
const LONGEST_PAUSE_MS = 300;
const LONGEST_WAY = 24;
const PARTS = [
  '#ao3-trans-fab-container',
  '#ao3-trans-settings-panel',
  '.custom-dropdown-menu',
  '.ao3-overlay',
  `#${NOTICES_ID}`,
].join(', ');
/** Deletes at the next press. */
const ARMED_BIN = '[data-confirming]';

interface Press {
  part: Element;
  time: number;
  x: number;
  y: number;
}

/**
 * The second press of an impatient reader is meant for the same thing as the first. When that one
 * has opened, moved or closed a part of the interface, or armed a bin, the second would hit what
 * nobody has seen yet: a button that deletes, or a link of the page. It does nothing.
 */
export function ignoreStrayPresses(): void {
  let last: Press | undefined;
  const check = (event: MouseEvent) => {
    const { type, detail, timeStamp: time, clientX: x, clientY: y } = event;
    const isFromKeyboard = detail === 0;
    if (isFromKeyboard) return;
    const path = event.composedPath().filter((target) => target instanceof Element);
    const part = path.find((element) => element.matches(PARTS));
    const isOnArmedBin = path.some((element) => element.matches(ARMED_BIN));
    const isDouble =
      last &&
      time - last.time < LONGEST_PAUSE_MS &&
      Math.hypot(x - last.x, y - last.y) < LONGEST_WAY;
    if (isDouble && (part !== last?.part || isOnArmedBin)) {
      event.preventDefault();
      event.stopImmediatePropagation();
    } else if (type === 'click') {
      last = part && { part, time, x, y };
    }
  };
  window.addEventListener('mousedown', check, true);
  window.addEventListener('click', check, true);
}

/** Milliseconds between the taps of a double tap. */
const DOUBLE_TAP_TIME = 300;

/**
 * The second tap of a double tap is meant for what the first one was on. If that has gone with the
 * first, the second would hit what has come in its place.
 */
export function ignoreStrayTaps(): void {
  let first: MouseEvent | null = null;

  const hearMouse = (event: MouseEvent) => {
    if (event.detail < 2) first = event;
    else if (first && !isTargetThere(first)) {
      event.preventDefault();
      event.stopImmediatePropagation();
    }
  };
  // Sliders answer a finger before it becomes a click.
  const hearTouch = (event: TouchEvent) => {
    if (!first || event.timeStamp - first.timeStamp > DOUBLE_TAP_TIME) return;
    if (!isTargetThere(first)) event.stopImmediatePropagation();
  };
  addEventListener('click', hearMouse, { capture: true });
  // Sliders answer a press, and a second one selects the word below it.
  addEventListener('mousedown', hearMouse, { capture: true });
  addEventListener('touchstart', hearTouch, { capture: true, passive: true });
}

function isTargetThere({ target }: Event): boolean {
  const element = target as Element;
  return element.checkVisibility({ visibilityProperty: true }) && !element.closest('[inert]');
}

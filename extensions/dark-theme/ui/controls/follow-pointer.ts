/** A place in the window. */
export interface PointerPlace {
  clientX: number;
  clientY: number;
}

export interface PointerHandlers {
  move: (place: PointerPlace) => void;
  up: (place: PointerPlace) => void;
  cancel: () => void;
}

/**
 * Follows the mouse or the finger that pressed until it lets go. Escape cancels, and so does the
 * browser when it takes the finger to scroll the page. Gives a function that cancels too.
 */
export function followPointer(
  press: MouseEvent | TouchEvent,
  handlers: PointerHandlers,
): () => void {
  const fingerId = isTouch(press) ? press.changedTouches[0]!.identifier : null;
  const listening = new AbortController();
  const options = { passive: true, signal: listening.signal };

  const hear = (type: string, handle: (place: PointerPlace) => void) => {
    const listener = (event: Event) => {
      const place = findPointer(event as MouseEvent | TouchEvent, fingerId);
      if (place) handle(place);
    };
    window.addEventListener(type, listener, options);
  };
  const cancel = () => {
    listening.abort();
    handlers.cancel();
  };

  hear(fingerId === null ? 'mousemove' : 'touchmove', handlers.move);
  hear(fingerId === null ? 'mouseup' : 'touchend', (place) => {
    listening.abort();
    handlers.up(place);
  });
  // Firefox sends no `touchcancel` when it begins to scroll, and goes on with the touch events.
  window.addEventListener('pointercancel', cancel, options);
  window.addEventListener('keydown', ({ key }) => key === 'Escape' && cancel(), options);
  return cancel;
}

/** Where the mouse or the first finger pressed. */
export function getPressPlace(press: MouseEvent | TouchEvent): PointerPlace {
  return isTouch(press) ? press.changedTouches[0]! : press;
}

/** Events of other fingers are none of the drag's. */
function findPointer(event: MouseEvent | TouchEvent, fingerId: number | null): PointerPlace | null {
  if (!isTouch(event)) return event;
  return [...event.changedTouches].find(({ identifier }) => identifier === fingerId) ?? null;
}

/** Desktops without touch lack `TouchEvent`. */
function isTouch(event: MouseEvent | TouchEvent): event is TouchEvent {
  return 'changedTouches' in event;
}

/**
 * Whether a press begins a drag. Other mouse buttons don't, nor does the mouse press that Firefox
 * sends after each tap: the touch events were enough.
 */
export function startsDrag(press: MouseEvent | TouchEvent): boolean {
  if (isTouch(press)) return true;
  const isFromTap = 'mozInputSource' in press && press.mozInputSource === 5;
  return press.button === 0 && !isFromTap;
}

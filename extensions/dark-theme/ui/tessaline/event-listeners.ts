/** The one listener that the library keeps on an element for each event. */
const eventListeners = new WeakMap<Element, Map<string, EventListener>>();

/** Anything but a function takes the listener away. */
export function setEventListener(element: Element, event: string, listener: unknown): void {
  if (typeof listener === 'function') addEventListener(element, event, listener as EventListener);
  else removeEventListener(element, event);
}

function addEventListener(element: Element, event: string, listener: EventListener): void {
  let listeners = eventListeners.get(element);
  if (!listeners) eventListeners.set(element, (listeners = new Map()));
  const previous = listeners.get(event);
  if (previous === listener) return;
  if (previous) element.removeEventListener(event, previous);
  element.addEventListener(event, listener);
  listeners.set(event, listener);
}

function removeEventListener(element: Element, event: string): void {
  const listeners = eventListeners.get(element);
  const listener = listeners?.get(event);
  if (!listener) return;
  element.removeEventListener(event, listener);
  listeners?.delete(event);
}

import { interfaceLayer } from '../core/page-state.ts';

const STOPS = 'a[href], button, input, select, textarea';

/**
 * Moves the focus into a menu or dialog and keeps it there until `signal` ends. Then it goes back,
 * by default to where it was.
 */
export function holdFocus(
  layer: HTMLElement,
  first: HTMLElement,
  signal: AbortSignal,
  origin = getFocused(),
): void {
  // A ring only for who opened the layer by the keyboard.
  const focusVisible = origin?.matches(':focus-visible');
  first.focus({ preventScroll: true, focusVisible });
  layer.addEventListener('keydown', (event) => {
    if (event.key === 'Tab') wrapAround(layer, event);
  });
  signal.addEventListener('abort', () => origin?.focus({ preventScroll: true, focusVisible }));
}

function getFocused(): HTMLElement | null {
  const focused = interfaceLayer.shadowRoot?.activeElement ?? document.activeElement;
  return focused as HTMLElement | null;
}

/** The focus leaves neither end of the layer. */
function wrapAround(layer: HTMLElement, event: KeyboardEvent): void {
  const stops = [...layer.querySelectorAll<HTMLElement>(STOPS)].filter(
    (stop) => !stop.matches(':disabled') && stop.checkVisibility(),
  );
  const focused = getFocused();
  const isAtEnd = event.shiftKey
    ? focused === stops[0] || focused === layer
    : focused === stops.at(-1);
  if (!isAtEnd) return;
  event.preventDefault();
  stops.at(event.shiftKey ? -1 : 0)?.focus();
}

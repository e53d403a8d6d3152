/**
 * Keeps "select all" from mixing the page's text with the layer's: over the layer it takes the
 * layer's text alone, elsewhere the page's alone. Fields keep the browser's own behaviour.
 */
export function protectSelectAllShadowRoot(host: HTMLElement, wrapper: HTMLElement): void {
  let isPointerOverLayer = false;
  host.addEventListener('pointerenter', () => (isPointerOverLayer = true));
  host.addEventListener('pointerleave', () => (isPointerOverLayer = false));

  const chooseRanges = (): Range[] | undefined => {
    const focused = document.activeElement;
    if (focused && (host.contains(focused) || takesText(focused) || focused.shadowRoot)) return;
    if (isPointerOverLayer) return [rangeOf(wrapper)];
    if (!focused || focused === document.body) return rangesAround(host);
    return undefined;
  };

  window.addEventListener(
    'keydown',
    (event) => {
      if (!isSelectAll(event)) return;
      const ranges = chooseRanges();
      if (!ranges) return;
      event.preventDefault();
      event.stopImmediatePropagation();
      requestAnimationFrame(() => select(ranges));
    },
    { capture: true },
  );
}

function isSelectAll({ ctrlKey, metaKey, shiftKey, key }: KeyboardEvent): boolean {
  return (ctrlKey || metaKey) && !shiftKey && key.toLowerCase() === 'a';
}

function takesText(element: Element): boolean {
  return (
    element.matches('input, textarea') ||
    (element instanceof HTMLElement && element.isContentEditable)
  );
}

function rangeOf(element: Element): Range {
  const range = new Range();
  range.selectNodeContents(element);
  return range;
}

/** The body's text before and after the host. */
function rangesAround(host: Element): Range[] {
  const before = rangeOf(document.body);
  before.setEndBefore(host);
  const after = rangeOf(document.body);
  after.setStartAfter(host);
  return [before, after];
}

function select(ranges: Range[]): void {
  const selection = getSelection();
  selection?.removeAllRanges();
  for (const range of ranges) selection?.addRange(range);
}

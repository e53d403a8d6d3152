import { getComponentContext, render } from '../tessaline/index.ts';
import type { Child } from '../tessaline/index.ts';

export interface OverlayProps {
  /** Tells several overlays of a page apart. */
  key?: unknown;
}

export interface PortalProps extends OverlayProps {
  /** Hears every click in the overlay, also those on the content, after the content's own handlers. */
  onOuterClick?: () => void;
}

const DEFAULT_OVERLAY_KEY = Symbol('default overlay');
const overlayNodes = new Map<unknown, Element>();
const clickListeners = new WeakMap<Element, () => void>();

export function getOverlayDOMNode(key: unknown = DEFAULT_OVERLAY_KEY): Element {
  let node = overlayNodes.get(key);
  if (!node) {
    node = createOverlay();
    overlayNodes.set(key, node);
  }
  return node;
}

function createOverlay(): Element {
  const node = document.createElement('div');
  node.className = 'overlay';
  node.addEventListener('click', () => clickListeners.get(node)?.(), { passive: true });
  return node;
}

/** Where dialogs appear. A page has one as the last child of its body. */
export function Overlay({ key }: OverlayProps): Child {
  return getOverlayDOMNode(key);
}

/** Draws its children into the overlay of its key, wherever it stands itself. */
Overlay.Portal = function Portal({ key, onOuterClick }: PortalProps, ...content: Child[]): Child {
  const context = getComponentContext()!;
  context.onRender(() => {
    const node = getOverlayDOMNode(key);
    if (onOuterClick) clickListeners.set(node, onOuterClick);
    else clickListeners.delete(node);
    render(node, content);
  });
  context.onRemove(() => render(getOverlayDOMNode(key), null));
  return null;
};

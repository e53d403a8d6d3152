// Where painted images hang. The browser draws "-moz-element(#name)" from the element of that name, as sharp
// as the screen is. Ours stand in a closed shadow tree, which no script of the page can enter.
import {
  addReadyStateCompleteListener,
  isReadyStateComplete,
} from '../../dom/document-readiness.ts';
import { type NodePositionWatcher, watchForNodePosition } from '../../dom/node-position.ts';
import { setPageAttribute } from '../../dom/page-world.ts';
import { GALLERY_TAG, OWN_CLASS } from '../marks.ts';

declare global {
  interface Document {
    mozSetImageElement: (name: string, element: Element | null) => void;
  }
}

export interface Painting {
  /** In pixels of the page. */
  width: number;
  height: number;
  /** For an image that takes its size from where it shows: as "preserveAspectRatio" in SVG. Else empty. */
  fit: string;
  /** As in CSS. */
  filter: string;
  /** The page has to be allowed to show it. */
  src: string;
}

/** What the browser draws, by name, the latest last. */
const paintings = new Map<string, Element>();

/** Hardly a page shows as many, but a script can make new ones without end. */
const MAX_PAINTINGS = 1000;

export function hangPainting(name: string, painting: Painting): void {
  const element = paintings.get(name) ?? createElement(painting);
  paintings.delete(name);
  paintings.set(name, element);
  document.mozSetImageElement(name, element);
  if (paintings.size > MAX_PAINTINGS) removePainting(paintings.keys().next().value!);
}

/** More of them would keep the page's own images from loading. */
const MAX_PRELOADS = 256;

let preloadCount = 0;

/**
 * Until the page has loaded, its "load" event waits for the image of any element, also where the page itself
 * hides that image. So the browser gets it by a link first. Stays pending when the theme goes meanwhile.
 */
export async function preloadImage(src: string): Promise<void> {
  if (isReadyStateComplete()) return;
  const { tree } = (gallery ??= openGallery());
  const link = document.createElement('link');
  link.rel = 'preload';
  link.as = 'image';
  setPageAttribute(link, 'href', src);
  await new Promise<void>((resolve) => {
    const settle = (): void => {
      if (gallery?.tree === tree) resolve();
    };
    link.addEventListener('load', settle);
    link.addEventListener('error', settle);
    addReadyStateCompleteListener(settle);
    if (++preloadCount <= MAX_PRELOADS) tree.append(link);
  });
  link.remove();
}

function removePainting(name: string): void {
  document.mozSetImageElement(name, null);
  paintings.get(name)?.remove();
  paintings.delete(name);
}

function createElement(painting: Painting): Element {
  const { host, tree, patterns } = (gallery ??= openGallery());
  if (!host.hasChildNodes()) host.append(createBoxStyle());
  const element = painting.fit ? createPattern(painting) : createBox(painting);
  (painting.fit ? patterns : tree).append(element);
  return element;
}

/** An image element alone won't do: the browser would take its pixels and enlarge them. */
function createBox({ width, height, filter, src }: Painting): Element {
  const box = document.createElement('div');
  const image = document.createElement('img');
  box.style.cssText = 'position: absolute; top: 0; left: 0; visibility: visible';
  Object.assign(image.style, {
    display: 'block',
    width: `${width}px`,
    height: `${height}px`,
    filter,
  });
  setPageAttribute(image, 'src', src);
  box.append(image);
  return box;
}

function createPattern({ width, height, fit, filter, src }: Painting): Element {
  const pattern = createSVGElement('pattern', {
    width: '1',
    height: '1',
    viewBox: `0 0 ${width} ${height}`,
    preserveAspectRatio: fit,
    visibility: 'visible',
  });
  const size = { width: `${width}`, height: `${height}` };
  pattern.append(createSVGElement('image', { ...size, filter, href: src }));
  return pattern;
}

function createSVGElement(name: string, attributes: Record<string, string> = {}): Element {
  const element = document.createElementNS('http://www.w3.org/2000/svg', name);
  for (const [key, value] of Object.entries(attributes)) setPageAttribute(element, key, value);
  return element;
}

interface Gallery {
  host: Element;
  tree: ShadowRoot;
  patterns: Element;
  position: NodePositionWatcher;
}

let gallery: Gallery | null = null;

/**
 * Nothing is drawn from what has no box, so the head gets one that nobody sees. Both it and the paintings
 * have a set place: otherwise each change of the page's layout would have the browser draw all icons anew.
 */
const HIDDEN_BOX = `head, ${GALLERY_TAG} {
  display: block !important;
  position: fixed !important;
  top: 0 !important;
  left: 0 !important;
  contain: strict !important;
  visibility: hidden !important;
}`;

function openGallery(): Gallery {
  const host = document.createElement(GALLERY_TAG);
  host.classList.add(OWN_CLASS);
  // Screen readers would name each painting.
  host.ariaHidden = 'true';
  // Some pages drop their head for a while.
  (document.head ?? document.documentElement).append(host);
  const tree = host.attachShadow({ mode: 'closed' });
  const patterns = createSVGElement('svg');
  tree.append(patterns);
  return { host, tree, patterns, position: watchForNodePosition(host, 'head') };
}

function createBoxStyle(): Element {
  const style = document.createElement('style');
  style.classList.add(OWN_CLASS);
  style.textContent = HIDDEN_BOX;
  return style;
}

/** For the table of caches: on removal. What hangs stays until all our marks leave the page. */
export function forgetPaintings(): void {
  gallery?.position.stop();
  gallery = null;
  paintings.clear();
}

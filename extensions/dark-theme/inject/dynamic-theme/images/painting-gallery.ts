// Where painted images hang. The browser draws "-moz-element(#name)" from the element of that name, as sharp
// as the screen is. Ours stand in a closed shadow tree, which no script of the page can enter.
import { type NodePositionWatcher, watchForNodePosition } from '../../dom/node-position.ts';
import { setPageAttribute } from '../../dom/page-world.ts';
import { OWN_CLASS } from '../marks.ts';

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

function removePainting(name: string): void {
  document.mozSetImageElement(name, null);
  paintings.get(name)?.remove();
  paintings.delete(name);
}

function createElement(painting: Painting): Element {
  const { tree, patterns } = (gallery ??= openGallery());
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
  tree: ShadowRoot;
  patterns: Element;
  position: NodePositionWatcher;
}

let gallery: Gallery | null = null;

/**
 * Nothing is drawn from what has no box, so the head gets one that nobody sees. Both it and the paintings
 * have a set place: otherwise each change of the page's layout would have the browser draw all icons anew.
 */
const HIDDEN_BOX = `head, span.${OWN_CLASS} {
  display: block !important;
  position: fixed !important;
  top: 0 !important;
  left: 0 !important;
  contain: strict !important;
  visibility: hidden !important;
}`;

function openGallery(): Gallery {
  // Scripts that ask for the page's first "div" should not get ours.
  const host = document.createElement('span');
  const style = document.createElement('style');
  host.classList.add(OWN_CLASS);
  // Screen readers would name each painting.
  host.ariaHidden = 'true';
  style.classList.add(OWN_CLASS);
  style.textContent = HIDDEN_BOX;
  host.append(style);
  // Some pages drop their head for a while.
  (document.head ?? document.documentElement).append(host);
  const tree = host.attachShadow({ mode: 'closed' });
  const patterns = createSVGElement('svg');
  tree.append(patterns);
  const position = watchForNodePosition(host, 'head', () => {
    // A page that is written anew has forgotten the names.
    for (const [name, element] of paintings) document.mozSetImageElement(name, element);
  });
  return { tree, patterns, position };
}

/** For the table of caches: on removal. What hangs stays until all our marks leave the page. */
export function forgetPaintings(): void {
  gallery?.position.stop();
  gallery = null;
  paintings.clear();
}

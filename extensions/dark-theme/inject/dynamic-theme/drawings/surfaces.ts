import { parseColorWithCache } from '../../../shared/colors/parse.ts';
import { findOwnColor } from '../../../shared/colors/registry.ts';
import { getTone, type Tone } from './tones.ts';

const PICTURE_SELECTOR = 'img, video, canvas, iframe';

/** Gives the tone of what a drawing stands on, without the theme. */
export function getSurface(drawing: SVGElement): Tone {
  for (const element of getElementsBelow(drawing)) {
    const { backgroundColor, backgroundImage } = getComputedStyle(element);
    if (backgroundImage !== 'none' || element.matches(PICTURE_SELECTOR)) return 'vivid';
    const themed = parseColorWithCache(backgroundColor);
    if (!themed || themed.a < 0.5) continue;
    const own = findOwnColor('background', themed);
    return own ? getTone(own) : 'light';
  }
  return 'light';
}

/** The browser knows them all where it shows the drawing. Elsewhere its parents have to do. */
function getElementsBelow(drawing: SVGElement): Element[] {
  const { left, top, width, height } = drawing.getBoundingClientRect();
  const elements = document.elementsFromPoint(left + width / 2, top + height / 2);
  const index = elements.indexOf(drawing);
  return index < 0 ? getParents(drawing) : elements.slice(index);
}

function getParents(drawing: Element): Element[] {
  const parents: Element[] = [];
  let element: Element | null = drawing;
  while (element) {
    parents.push(element);
    const root = element.getRootNode();
    element = element.parentElement ?? (root instanceof ShadowRoot ? root.host : null);
  }
  return parents;
}

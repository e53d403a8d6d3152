// Marks the grounds of drawings, and knows the marks again.
import { isInEditor } from '../../dom/editors.ts';
import { GROUND_ATTRIBUTE } from '../marks.ts';
import { showEditorGround } from './editor-grounds.ts';
import { getLook } from './element-paints.ts';
import { SHAPE_SELECTOR } from './painted-shapes.ts';

/** By the looks of a drawing and its shape; nothing where shapes that look alike differ. */
type MarksByLook = Map<string, string | null>;

/** By the elements around the drawings. */
const knownMarks = new WeakMap<Element, MarksByLook>();

/** Takes the paints that turn dark, such as "fill stroke", by element. */
export function writeGroundMarks(drawing: SVGElement, marks: ReadonlyMap<Element, string>): void {
  const marksByLook: MarksByLook = new Map();
  const drawingLook = getLook(drawing);
  marks.forEach((mark, element) => {
    // An animation can have replaced it during the look, before it was measured.
    if (!element.isConnected) return;
    writeMark(element, mark);
    const look = drawingLook + getLook(element);
    marksByLook.set(look, (marksByLook.get(look) ?? mark) === mark ? mark : null);
  });
  for (const parent of getParents(drawing)) {
    const known = knownMarks.get(parent) ?? new Map();
    if (known.size > MAX_LOOKS) known.clear();
    marksByLook.forEach((mark, look) => known.set(look, mark));
    knownMarks.set(parent, known);
  }
}

/** Some pages make ever new colours. */
const MAX_LOOKS = 1000;

const COLORED_SELECTOR = ':is([fill], [stroke], [style])';
/** Within a part: shapes that have their colours from nothing nearer. */
const PLAIN_SHAPE_SELECTOR = `${SHAPE_SELECTOR}:not(${COLORED_SELECTOR}, :scope ${COLORED_SELECTOR} *)`;

/** New shapes must not blink until the next look. To be called for each new part, also within others. */
export function repeatGroundMarks(
  drawing: SVGElement,
  part: SVGElement,
  keepsColors: (element: Element) => boolean,
): void {
  // Some pages draw anew when they hear of a new attribute. What has its own colours gets ours in any case.
  if (!part.matches(COLORED_SELECTOR)) return;
  const known = getParents(drawing).flatMap((parent) => knownMarks.get(parent) ?? []);
  if (known.length === 0) return;
  const drawingLook = getLook(drawing);
  for (const element of [part, ...part.querySelectorAll(PLAIN_SHAPE_SELECTOR)]) {
    const look = drawingLook + getLook(element);
    const mark = known.find((marksByLook) => marksByLook.has(look))?.get(look);
    if (typeof mark === 'string' && !keepsColors(element)) writeMark(element, mark);
  }
}

/** Charts can draw themselves anew as a whole, with what is around them. */
const MAX_PARENTS = 4;

export function getParents(element: Element): Element[] {
  const parents: Element[] = [];
  let parent = element.parentElement;
  while (parent && parents.length < MAX_PARENTS) {
    parents.push(parent);
    parent = parent.parentElement;
  }
  return parents;
}

function writeMark(element: Element, mark: string): void {
  if (isInEditor(element)) showEditorGround(element, mark);
  else if ((element.getAttribute(GROUND_ATTRIBUTE) ?? '') === mark) return;
  else if (mark) element.setAttribute(GROUND_ATTRIBUTE, mark);
  else element.removeAttribute(GROUND_ATTRIBUTE);
}

// Drawings and tables repeat a few styles thousands of times. What was written into one element is kept
// for all others that look the same, and goes into them in one step.
import { getAttributeNames, matches, setAttribute } from '../../dom/element-methods.ts';
import { isSVGElement, type StyledElement } from './inline-colors.ts';
import { getPageText } from './inline-marks.ts';
import { overridesByMark } from './inline-override-table.ts';
import { isPartOfLogo } from './logo-colors.ts';
import { canLoadFiles, hidesValues } from './plain-styles.ts';

export interface InlineOutcome {
  /** The text of the style attribute, if the element has one. */
  style: string | null;
  /** Marker attributes that are on, and their values. */
  markers: ReadonlyMap<string, string>;
  /** All attributes that hold colours, as they were left. */
  attributes: string;
}

/** A page that makes ever new colours would fill the memory. */
const MAX_OUTCOMES = 1000;

const outcomes = new Map<string, InlineOutcome>();

/** A page's ground and what a user edits are themed otherwise. */
const SPECIAL_SELECTOR = ':root, body, stop, :read-write, [contenteditable], [contenteditable] *';

/**
 * Names what decides on an element's themed colours, given the attributes that hold its own. Gives
 * nothing where they depend on more: what custom properties are for can change.
 */
export function getInlineLook(element: Element, attributes: string): string | null {
  if (/--(?!noctilumen-)/.test(attributes) || hidesValues(attributes)) return null;
  if (matches.call(element, SPECIAL_SELECTOR)) return null;
  if (isSVGElement(element) && isPartOfLogo(element)) return null;
  return `${element.localName}"${attributes}`;
}

export function recordInlineOutcome(
  element: StyledElement,
  look: string,
  attributes: string,
): void {
  const style = element.getAttribute('style');
  const markers = new Map(
    getMarkers(element).map((name) => [name, element.getAttribute(name) ?? '']),
  );
  if (style && markers.size > 0 && canLoadFiles(getPageText(style))) return;
  if (outcomes.size >= MAX_OUTCOMES) outcomes.clear();
  outcomes.set(look, { style, markers, attributes });
}

export function repeatInlineOutcome(element: Element, look: string): InlineOutcome | undefined {
  const outcome = outcomes.get(look);
  // Others would stay.
  if (!outcome || !getMarkers(element).every((name) => outcome.markers.has(name))) return undefined;
  if (outcome.markers.size === 0) return outcome;
  if (outcome.style !== null) setAttribute.call(element, 'style', outcome.style);
  outcome.markers.forEach((value, name) => setAttribute.call(element, name, value));
  return outcome;
}

function getMarkers(element: Element): string[] {
  return getAttributeNames.call(element).filter((name) => overridesByMark.has(name));
}

export function clearInlineOutcomes(): void {
  outcomes.clear();
}

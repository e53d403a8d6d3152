// Drawings and tables repeat a few styles thousands of times. What was written into one element is kept
// for all others that look the same, and goes into them in one step.
import type { StyledElement } from './inline-colors.ts';
import { inlineOverrides } from './inline-override-table.ts';

export interface InlineOutcome {
  /** The text of the style attribute, if the element has one. */
  style: string | null;
  /** Marker attributes that are on. */
  markers: readonly string[];
  /** All attributes that hold colours, as they were left. */
  attributes: string;
}

/** A page that makes ever new colours would fill the memory. */
const MAX_OUTCOMES = 1000;

const outcomes = new Map<string, InlineOutcome>();

const markers = Array.from(inlineOverrides.values(), ({ dataAttr }) => dataAttr);

/** Markers of an earlier look would stay, and a page's ground and what a user edits are themed otherwise. */
const specialSelector = [
  ...markers.map((name) => `[${name}]`),
  ':root, body, [contenteditable], [contenteditable] *',
].join();

/**
 * Names what decides on an element's themed colours, given the attributes that hold its own. Gives
 * nothing where they depend on more: what custom properties are for can change.
 */
export function getInlineLook(element: Element, attributes: string): string | null {
  if (/--(?!noctilumen-)/.test(attributes) || document.designMode === 'on') return null;
  return element.matches(specialSelector) ? null : `${element.localName}"${attributes}`;
}

export function recordInlineOutcome(
  element: StyledElement,
  look: string,
  attributes: string,
): void {
  const style = element.getAttribute('style');
  // Under a page's policy the same text has no effect in markup, but has one when a script sets it.
  if (style && element.style.length === 0) return;
  if (outcomes.size >= MAX_OUTCOMES) outcomes.clear();
  outcomes.set(look, {
    style,
    markers: markers.filter((name) => element.hasAttribute(name)),
    attributes,
  });
}

export function repeatInlineOutcome(element: Element, look: string): InlineOutcome | undefined {
  const outcome = outcomes.get(look);
  if (!outcome?.markers.length) return outcome;
  if (outcome.style !== null) element.setAttribute('style', outcome.style);
  for (const name of outcome.markers) element.setAttribute(name, '');
  return outcome;
}

export function clearInlineOutcomes(): void {
  outcomes.clear();
}

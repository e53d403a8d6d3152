// Text can have a background for its ink ("background-clip: text"). Backgrounds are darkened, so such an
// element is inverted, until another rule gives it an ordinary background again.
import { PROPERTY_PREFIX } from '../marks.ts';

const INK_FILTER = `${PROPERTY_PREFIX}ink-filter`;

/** Few pages have such text, and on those alone every background has to end the filter. */
let isUsed = false;

/** The browser writes the clip into the shorthand where it can: "background: <gradient> text". */
const textClip = /background(?:-clip)?: [^;]*\btext\b/;

/** For the text of every rule: all are read before any is written. */
export function lookForGradientText(ruleText: string): void {
  isUsed ||= ruleText.includes(' text;') && textClip.test(ruleText);
}

/** Gives what has to stand beside a declaration in a dark theme. */
export function getInkDeclarations(
  property: string,
  value: string,
): Array<{ property: string; value: string }> {
  if (!isUsed || (property !== 'background-clip' && property !== 'background')) return [];
  if (value !== 'text') return [{ property: INK_FILTER, value: 'none' }];
  return [
    { property: INK_FILTER, value: 'invert(100%) hue-rotate(180deg)' },
    { property: 'filter', value: `var(${INK_FILTER})` },
  ];
}

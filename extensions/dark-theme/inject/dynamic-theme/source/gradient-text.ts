// Text can have a background for its ink ("background-clip: text"). Backgrounds are darkened, so such an
// element is inverted, until another rule gives it an ordinary background again.
import { PROPERTY_PREFIX } from '../marks.ts';

export const INK_FILTER = `${PROPERTY_PREFIX}ink-filter`;

/** They can end the filter. */
const CLIP_PROPERTIES = ['background', 'background-clip'];

type FirstUseCallback = (properties: readonly string[]) => void;

/** Few pages have such text, and on those alone every background has to end the filter. */
let isUsed = false;
const firstUseCallbacks = new Set<FirstUseCallback>();

/** Names the properties whose rules have to be written again, once a sheet brings the first such text. */
export function watchFirstGradientText(callback: FirstUseCallback): void {
  if (!isUsed) firstUseCallbacks.add(callback);
}

export function unwatchFirstGradientText(callback: FirstUseCallback): void {
  firstUseCallbacks.delete(callback);
}

/** The browser writes the clip into the shorthand where it can: "background: <gradient> text". */
const textClip = /(?:^|; )background(?:-clip)?: [^;]*\btext\b/;

/** For the text of every rule. */
export function lookForGradientText(ruleText: string): void {
  if (isUsed || !ruleText.includes(' text;') || !textClip.test(ruleText)) return;
  isUsed = true;
  firstUseCallbacks.forEach((callback) => callback(CLIP_PROPERTIES));
  firstUseCallbacks.clear();
}

/** Gives what has to stand beside a declaration in a dark theme. */
export function getInkDeclarations(
  property: string,
  value: string,
): Array<{ property: string; value: string }> {
  if (!isUsed || !CLIP_PROPERTIES.includes(property)) return [];
  if (value !== 'text') return [{ property: INK_FILTER, value: '' }];
  return [
    { property: INK_FILTER, value: 'invert(100%) hue-rotate(180deg)' },
    { property: 'filter', value: `var(${INK_FILTER})` },
  ];
}

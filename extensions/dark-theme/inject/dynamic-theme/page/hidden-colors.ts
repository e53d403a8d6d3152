// Once a longhand is set anew, the browser no longer tells what a shorthand holds that refers to a
// custom property: see `source/hidden-shorthands.ts`. The text of an attribute from markup still does.
// What a script has set is nowhere to be read, but the browser shows it.
import { isSameColor, parseColorWithCache } from '../../../shared/colors/parse.ts';
import { iterateDeclarationTexts } from '../source/declaration-text.ts';
import { findColorPart } from '../source/plain-shorthands.ts';
import { getAllLonghands } from '../source/shorthands.ts';
import type { StyledElement } from './inline-colors.ts';
import { inlineOverrides } from './inline-override-table.ts';
import { hidesValues } from './plain-styles.ts';

/** What the attributes said before a script set more, and the browser wrote them anew. */
const tellingTexts = new WeakMap<StyledElement, string>();

/** Gives the element's style, or a copy that holds the hidden colours and images too. */
export function readStyle(element: StyledElement): CSSStyleDeclaration {
  const { style } = element;
  const { cssText } = style;
  const text = element.getAttribute('style') ?? '';
  if (!hidesValues(text)) tellingTexts.set(element, text);
  if (!hidesValues(cssText)) return style;
  const copy = document.createElement('i').style;
  copy.cssText = cssText;
  const written = new Set(copy);
  for (const name of style) {
    if (!inlineOverrides.has(name) || written.has(name)) continue;
    copy.setProperty(name, readHiddenValue(element, name));
  }
  return copy;
}

function readHiddenValue(element: StyledElement, name: string): string {
  const text = tellingTexts.get(element) ?? '';
  const writtenColor = findWrittenColor(text, name);
  if (writtenColor && text === element.getAttribute('style')) return writtenColor;
  const shownValue = readShownValue(element, name);
  // A script may have set another colour since. As it was written, it follows its custom properties.
  return writtenColor && isShownAs(element, writtenColor, shownValue) ? writtenColor : shownValue;
}

function isShownAs(element: StyledElement, color: string, shownValue: string): boolean {
  const style = getComputedStyle(element);
  const resolved = color.replace(/var\(\s*(--[^\s,()]+)\s*\)/g, (_reference, name: string) =>
    style.getPropertyValue(name),
  );
  const [a, b] = [parseColorWithCache(resolved), parseColorWithCache(shownValue)];
  return a !== null && b !== null && isSameColor(a, b);
}

function findWrittenColor(text: string, longhand: string): string | undefined {
  let color: string | undefined;
  if (!longhand.endsWith('-color')) return color;
  iterateDeclarationTexts(
    text,
    () => true,
    (property, value) => {
      const shorthand = property.toLowerCase();
      if (getAllLonghands(shorthand, value).includes(longhand)) {
        color = findColorPart(shorthand, value);
      }
    },
  );
  return color;
}

/** Without the theme's own colours, and as it will be at the end of a transition. */
function readShownValue(element: StyledElement, name: string): string {
  inlineOverrides.forEach(({ dataAttr }) => element.removeAttribute(dataAttr));
  const transition = element
    .getAnimations()
    .find(
      (animation) => animation instanceof CSSTransition && animation.transitionProperty === name,
    );
  const keyframes = (transition?.effect as KeyframeEffect | undefined)?.getKeyframes();
  const key = name.replace(/-./g, ([, letter]) => letter!.toUpperCase());
  return String(keyframes?.at(-1)?.[key] ?? getComputedStyle(element).getPropertyValue(name));
}

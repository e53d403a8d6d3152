import { mergeValues } from './merge-values.ts';
import { isObject } from './spec.ts';

const important = '!important';

export function setStyleObject(element: Element, style: object, prev: unknown): void {
  const old = isObject(prev) ? prev : null;
  if (!old) element.removeAttribute('style');
  const declarations = (element as HTMLElement | SVGElement).style;
  mergeValues(style, old, (property, value) =>
    setInlineCSSPropertyValue(declarations, property, value),
  );
}

function setInlineCSSPropertyValue(
  declarations: CSSStyleDeclaration,
  property: string,
  value: unknown,
): void {
  if (value == null || value === '') {
    declarations.removeProperty(property);
    return;
  }
  const text = String(value as string | number);
  if (text.endsWith(important)) {
    declarations.setProperty(property, text.slice(0, -important.length), 'important');
  } else {
    declarations.setProperty(property, text);
  }
}

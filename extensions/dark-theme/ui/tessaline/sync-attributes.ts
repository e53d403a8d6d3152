import { classText } from './class-text.ts';
import { pluginsSetAttribute } from './element-plugins.ts';
import { setEventListener } from './event-listeners.ts';
import { setStyleObject } from './inline-style.ts';
import { mergeValues } from './merge-values.ts';
import { isObject } from './spec.ts';
import type { ElementProps } from './types.ts';

const specialAttrs = new Set(['key', 'oncreate', 'onupdate', 'onrender', 'onremove']);

/** Writes an element's props in place of those it was drawn with before. */
export function syncAttrs(element: Element, attrs: ElementProps, prev: ElementProps | null): void {
  const hasPlugins = !pluginsSetAttribute.empty();
  mergeValues(attrs, prev, (name, value) => {
    if (hasPlugins && isHandledByPlugin(element, name, value, prev)) return;
    if (name === 'class' && isObject(value)) setAttribute(element, name, classText(value) || null);
    else if (name === 'style' && isObject(value)) {
      setStyleObject(element, value, getPropertyValue(prev, name));
    } else if (specialAttrs.has(name)) return;
    else if (name.startsWith('on')) setEventListener(element, name.slice(2), value);
    else setAttribute(element, name, value);
  });
}

function isHandledByPlugin(
  element: Element,
  attr: string,
  value: unknown,
  prev: ElementProps | null,
): boolean {
  const answer = pluginsSetAttribute.apply({
    element,
    attr,
    value,
    get prev() {
      return getPropertyValue(prev, attr);
    },
  });
  return answer !== null;
}

function setAttribute(element: Element, name: string, value: unknown): void {
  if (value == null || value === false) element.removeAttribute(name);
  else element.setAttribute(name, value === true ? '' : (value as string));
}

function getPropertyValue(props: ElementProps | null, name: string): unknown {
  return props && Object.hasOwn(props, name) ? props[name] : null;
}

import { plugins } from './component-plugins.ts';
import { isBeingTyped } from './typed-field.ts';
import type { Component } from './types.ts';

/** Inside the component, an input's `value` sets what it shows. */
export function withForms<Props>(type: Component<Props>): Component<Props> {
  plugins.setAttribute.add(type, ({ element, attr, value }) => {
    if (attr !== 'value' || !(element instanceof HTMLInputElement)) return null;
    if (!isBeingTyped(element)) element.value = (value ?? '') as string;
    return true;
  });
  return type;
}

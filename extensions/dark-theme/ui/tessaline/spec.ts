import type {
  Child,
  Component,
  ComponentSpec,
  ElementProps,
  Keyed,
  NodeSpec,
  Spec,
} from './types.ts';

/** Describes an element or a component. */
export function m(tagName: string, props?: ElementProps | null, ...children: Child[]): NodeSpec;
export function m(component: Component, props?: Keyed | null, ...children: Child[]): ComponentSpec;
export function m<Props extends object>(
  component: Component<Props>,
  props: Props & Keyed,
  ...children: Child[]
): ComponentSpec;
export function m(
  type: string | Component<never>,
  props?: object | null,
  ...children: Child[]
): Spec {
  if (typeof type !== 'string' && typeof type !== 'function') {
    throw new Error('Unsupported spec type');
  }
  return { type, props: props || {}, children } as Spec;
}

/** Stands for its children alone; with a key they keep together when siblings change places. */
export const Fragment: Component = () => {
  throw new Error('A fragment is never drawn itself');
};

export function isObject(value: unknown): value is object {
  return typeof value === 'object' && value !== null;
}

export function isSpec(value: unknown): value is Spec {
  // Some DOM nodes have a type too.
  return isObject(value) && 'type' in value && value.type != null && !('nodeType' in value);
}

export function isNodeSpec(value: unknown): value is NodeSpec {
  return isSpec(value) && typeof value.type === 'string';
}

import type { Component } from './types.ts';

/** Wraps a component, the first wrapper innermost. */
export function compose<Props>(
  type: Component<Props>,
  ...wrappers: ((type: Component<Props>) => Component<Props>)[]
): Component<Props> {
  return wrappers.reduce((wrapped, wrapper) => wrapper(wrapped), type);
}

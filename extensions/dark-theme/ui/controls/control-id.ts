import type { ComponentContext } from '../tessaline/index.ts';

let count = 0;

/** An id by which the parts of one control name each other, the same at each drawing. */
export function getControlId({ store }: ComponentContext): string {
  return (store.controlId ??= `control-${++count}`) as string;
}

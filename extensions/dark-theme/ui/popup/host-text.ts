import { m } from '../tessaline/index.ts';
import type { Child } from '../tessaline/index.ts';

/** A host that breaks before its dots where a line is too short for it. */
export function drawHost(host: string): Child {
  const [first, ...rest] = host.split('.');
  // Among words of a right-to-left language its dots would change places.
  return m('bdi', null, first, ...rest.flatMap((part) => [m('wbr'), `.${part}`]));
}

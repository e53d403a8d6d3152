import type { ComponentContext } from './types.ts';
import { ComponentVNode } from './vnodes/component.ts';

/** What the component whose function is running sees, null outside of any. */
export function getComponentContext(): ComponentContext | null {
  return ComponentVNode.context;
}

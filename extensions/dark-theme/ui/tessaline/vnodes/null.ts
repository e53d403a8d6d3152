import { VNodeBase } from './base.ts';

/** Keeps the place of a child that is missing. */
export class NullVNode extends VNodeBase {
  override matches(other: VNodeBase): boolean {
    return other instanceof NullVNode;
  }
}

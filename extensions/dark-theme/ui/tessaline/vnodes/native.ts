import { DOMVNode } from './dom.ts';
import type { VNodeBase } from './base.ts';

/** The newest place of each node: an old one must not take it out of the page again. */
const places = new WeakMap<Node, NativeVNode>();

/** A DOM node that was given as a child: what it holds is not the library's. */
export class NativeVNode extends DOMVNode {
  constructor(node: Node, parent: VNodeBase | null) {
    super(parent);
    this.node = node;
  }

  override matches(other: VNodeBase): boolean {
    return other instanceof NativeVNode && other.node === this.node;
  }

  override attach(): void {
    places.set(this.node, this);
    this.stand(this.node, []);
  }

  override update(): null {
    this.attach();
    return null;
  }

  override detach(): void {
    if (places.get(this.node) === this) super.detach();
  }
}

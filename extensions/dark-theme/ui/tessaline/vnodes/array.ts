import type { Child } from '../types.ts';
import { VNodeBase } from './base.ts';

/** A list, whose items stand in its place. */
export class ArrayVNode extends VNodeBase {
  readonly #items: Child[];
  readonly #id: unknown;
  #childVNodes: VNodeBase[] = [];

  constructor(items: Child[], id: unknown, parent: VNodeBase | null) {
    super(parent);
    this.#items = items;
    this.#id = id;
  }

  override matches(other: VNodeBase): boolean {
    return other instanceof ArrayVNode;
  }

  override key(): unknown {
    return this.#id;
  }

  override children(): VNodeBase[] {
    return this.#childVNodes;
  }

  override attach(): void {
    const { vdom } = this.context;
    this.#childVNodes = this.#items.map((item) => vdom.createVNode(item, this));
  }

  override update(): null {
    this.attach();
    return null;
  }
}

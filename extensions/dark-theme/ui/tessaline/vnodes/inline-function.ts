/*
 * Draws what a function given as a child answers. Each attach or update calls the function again
 * and makes its answer the only child; no store or hooks are kept.
 */
import type { InlineFunction } from '../types.ts';
import { VNodeBase } from './base.ts';
import type { VNodeContext } from './context.ts';

export class InlineFunctionVNode extends VNodeBase {
  readonly #fn: InlineFunction;
  #children: VNodeBase[] = [];

  constructor(fn: InlineFunction, parent: VNodeBase | null) {
    super(parent);
    this.#fn = fn;
  }

  override matches(other: VNodeBase): boolean {
    // Any two match, even with different functions, as one written in place is a new object at
    // each drawing.
    return other instanceof InlineFunctionVNode;
  }

  override children(): VNodeBase[] {
    return this.#children;
  }

  override attach(): void {
    this.#call(this.context);
  }

  override update(old: VNodeBase): null {
    // So it sees the DOM as it stands.
    this.#call(old.context);
    return null;
  }

  #call(context: VNodeContext): void {
    const answer = this.#fn({
      parent: context.parent,
      // A getter, so the DOM is looked up only when the function asks for it.
      get node() {
        return context.node;
      },
      get nodes() {
        return context.nodes;
      },
    });
    this.#children = [context.vdom.createVNode(answer, this)];
  }
}

/*
 * Makes a given element the parent of the drawn children. The first drawing lets them take over
 * what the element already holds, and attached then removes the rest.
 */
import type { Child } from '../types.ts';
import type { VNodeBase } from './base.ts';
import { DOMVNode } from './dom.ts';

/** The element that children are drawn into, itself left as it is. */
export class ContainerVNode extends DOMVNode {
  readonly #childSpecs: Child[];

  constructor(element: Element, childSpecs: Child[]) {
    super(null);
    this.node = element;
    this.#childSpecs = childSpecs;
  }

  override matches(other: VNodeBase): boolean {
    return other instanceof ContainerVNode;
  }

  override attach(): void {
    // Must come before stand, whose children ask mayTakeOver as they are attached.
    this.isRefined = false;
    this.stand(this.node, this.#childSpecs);
  }

  override attached(): void {
    this.refine();
  }

  override update(): null {
    this.stand(this.node, this.#childSpecs);
    return null;
  }
}

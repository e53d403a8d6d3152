import type { Link } from '../links.ts';
import { placeNode } from '../place-node.ts';
import type { Child } from '../types.ts';
import { VNodeBase } from './base.ts';

/** The places among a DOM node's children, of which only the end need be known. */
export interface ChildLinks {
  first?: Link;
  last: Link | null;
}

/** A node of the tree that has a DOM node of its own. */
export abstract class DOMVNode extends VNodeBase implements ChildLinks {
  node!: Node;
  last: Link | null = null;
  /** False while the DOM node may hold what was in the page before anything was drawn there. */
  protected isRefined = true;
  #childVNodes: VNodeBase[] = [];

  override children(): VNodeBase[] {
    return this.#childVNodes;
  }

  override mayTakeOver(): boolean {
    return !this.isRefined;
  }

  override detach(): void {
    const { parent, vdom } = this.context;
    // The root was in the page before anything was drawn, and stays.
    if (this.node.parentNode !== parent || this.node === vdom.rootNode) return;
    parent.removeChild(this.node);
  }

  protected stand(node: Node, childSpecs: Child[]): void {
    const { vdom, parent, first } = this.context;
    this.node = node;
    first.node = node;
    placeNode(node, parent, this.context.sibling);
    this.#childVNodes = childSpecs.map((spec) => vdom.createVNode(spec, this));
  }

  /** Removes what the first drawing has neither made nor taken over. */
  protected refine(): void {
    if (this.isRefined) return;
    const own = new Set<Node | null>();
    for (let link = this.last; link; link = link.prev) own.add(link.node);
    for (const child of Array.from(this.node.childNodes)) if (!own.has(child)) child.remove();
    this.isRefined = true;
  }
}

import { linksOf, type Link, type LinkRange } from '../links.ts';
import type { Child } from '../types.ts';
import type { VNodeBase } from './base.ts';

/** What the virtual nodes need of the tree that they stand in. */
export interface VDOM {
  /** A component's answer that keeps its DOM as it is. */
  readonly LEAVE: object;
  readonly rootNode: Node;
  /** A pass has failed half-way: the tree no longer tells what is in the page. */
  readonly isBroken: boolean;
  /** Draws the whole root anew after such a failure. */
  restart(): void;
  createVNode(spec: Child, parent: VNodeBase | null): VNodeBase;
  /** Draws a node in place of an old one, with all that is inside. */
  execute(vnode: VNodeBase, old: VNodeBase | null): void;
  /** Runs at once what draws something, or after the drawing that has asked for it. */
  whenIdle(pass: () => void): void;
  /** Hands kept DOM over to the component node that now stands in its place. */
  adoptVNode(vnode: VNodeBase, parent: VNodeBase): void;
}

/**
 * Where a virtual node stands in the page. Handlers keep it, so it must not lead back to virtual
 * nodes: each drawing would hold on to the one before.
 */
export class VNodeContext implements LinkRange {
  readonly vdom: VDOM;
  /** Holds the node's DOM. */
  readonly parent: Node;
  first: Link;
  last: Link;
  /** Whether the DOM parent is outside of what is drawn. */
  readonly isRoot: boolean;

  constructor(vdom: VDOM, parent: Node, link: Link, isRoot: boolean) {
    this.vdom = vdom;
    this.parent = parent;
    this.first = link;
    this.last = link;
    this.isRoot = isRoot;
  }

  /** The first of `nodes`. */
  get node(): Node | null {
    const { last } = this;
    let link = this.first;
    while (!link.node && link !== last) link = link.next!;
    return link.node;
  }

  /** The top DOM nodes that the virtual node stands for. */
  get nodes(): Node[] {
    return [...linksOf(this)].flatMap(({ node }) => node ?? []);
  }

  /** After which the first of them belongs; null puts it first in `parent`. */
  get sibling(): ChildNode | null {
    if (this.isRoot) return this.first.node && this.first.node.previousSibling;
    let link = this.first.prev;
    while (link && !link.node) link = link.prev;
    return link && (link.node as ChildNode | null);
  }
}

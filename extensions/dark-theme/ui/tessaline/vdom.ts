import { createVNode } from './create-vnode.ts';
import { domPlugins } from './element-plugins.ts';
import { createLink, replaceRange, type LinkRange } from './links.ts';
import { matchChildren } from './match-children.ts';
import { placeNode } from './place-node.ts';
import type { VNodeBase } from './vnodes/base.ts';
import { VNodeContext, type VDOM } from './vnodes/context.ts';
import { DOMVNode, type ChildLinks } from './vnodes/dom.ts';

/** Brings what is drawn into one root node in line with the next drawing. */
export class VirtualDOM implements VDOM {
  readonly LEAVE = {};
  readonly createVNode = createVNode;
  readonly rootNode: Node;
  isBroken = false;
  restart = (): void => {};
  #isBusy = false;
  readonly #waiting: (() => void)[] = [];

  constructor(rootNode: Node) {
    this.rootNode = rootNode;
  }

  whenIdle(pass: () => void): void {
    if (this.#isBusy) {
      this.#waiting.push(pass);
      return;
    }
    this.#isBusy = true;
    try {
      pass();
    } finally {
      this.#isBusy = false;
      const next = this.#waiting.shift();
      if (next) this.whenIdle(next);
    }
  }

  execute(vnode: VNodeBase, old: VNodeBase | null): void {
    const withdrawals = domPlugins.map(([, store]) => store.checkpoint());
    try {
      this.#execute(vnode, old);
    } catch (error) {
      this.isBroken = true;
      this.#waiting.length = 0;
      for (const withdraw of withdrawals) withdraw();
      throw error;
    }
  }

  /** One step of a pass: draws a node in place of an old one; either may be missing. */
  #execute(vnode: VNodeBase | null, old: VNodeBase | null): void {
    if (vnode && old && vnode.parentVNode && vnode.parentVNode === old.parentVNode) {
      this.#replaceVNode(old, vnode);
    } else if (vnode) this.#addVNode(vnode);

    if (vnode && old && vnode.matches(old)) {
      this.#update(vnode, old);
      return;
    }
    if (old) this.#remove(old);
    if (vnode) this.#create(vnode);
  }

  adoptVNode(vnode: VNodeBase, parent: VNodeBase): void {
    const kept = vnode.context;
    vnode.parentVNode = parent;
    replaceLinks(vnode, parent.context, kept);
    // The component may have changed places with its siblings.
    let { sibling } = kept;
    for (const node of kept.nodes) {
      placeNode(node, kept.parent, sibling);
      sibling = node as ChildNode;
    }
  }

  #create(vnode: VNodeBase): void {
    vnode.attach();
    for (const child of vnode.children()) this.#execute(child, null);
    vnode.attached();
  }

  #remove(old: VNodeBase): void {
    old.detach();
    for (const child of old.children()) this.#execute(null, child);
    old.detached();
  }

  #update(vnode: VNodeBase, old: VNodeBase): void {
    if (vnode.update(old) === this.LEAVE) return;
    const children = vnode.children();
    const oldChildren = old.children();
    // Texts are many, and have nothing inside.
    if (children.length + oldChildren.length > 0) this.#updateChildren(children, oldChildren);
    vnode.updated();
  }

  #updateChildren(children: VNodeBase[], old: VNodeBase[]): void {
    const { matches, unmatched } = matchChildren(children, old);
    for (const child of unmatched) this.#execute(null, child);
    children.forEach((child, i) => this.#execute(child, matches[i]!));
  }

  #addVNode(vnode: VNodeBase): void {
    const parentVNode = vnode.parentVNode;
    if (!parentVNode) {
      const parent = this.rootNode.parentNode ?? document.createDocumentFragment();
      vnode.context = new VNodeContext(this, parent, createLink(this.rootNode, null), true);
      return;
    }
    if (parentVNode instanceof DOMVNode) {
      const link = createLink(null, parentVNode.last);
      parentVNode.last = link;
      vnode.context = new VNodeContext(this, parentVNode.node, link, false);
      return;
    }
    const { context } = parentVNode;
    let link = context.first;
    if (vnode !== parentVNode.children()[0]) {
      const { last } = context;
      link = createLink(null, last);
      for (const range of rangesAbove(vnode)) if (range.last === last) range.last = link;
    }
    vnode.context = new VNodeContext(this, context.parent, link, context.isRoot);
  }

  /** Gives a new node the place of an old one that has the same parent. */
  #replaceVNode(old: VNodeBase, vnode: VNodeBase): void {
    const { parent, isRoot } = old.context;
    const link = createLink(null, null);
    replaceLinks(vnode, old.context, { first: link, last: link });
    vnode.context = new VNodeContext(this, parent, link, isRoot);
  }
}

/** Puts other links where those of a node stood, also for the nodes around it. */
function replaceLinks(vnode: VNodeBase, old: LinkRange, links: LinkRange): void {
  const { first, last } = old;
  replaceRange(old, links);
  for (const range of rangesAbove(vnode)) {
    if (range.first === first) range.first = links.first;
    if (range.last === last) range.last = links.last;
  }
}

/** What holds the links of a node beside itself: everything up to the DOM node around it. */
function* rangesAbove({ parentVNode }: VNodeBase): Generator<ChildLinks> {
  let ancestor = parentVNode;
  for (; ancestor && !(ancestor instanceof DOMVNode); ancestor = ancestor.parentVNode) {
    yield ancestor.context;
  }
  if (ancestor) yield ancestor;
}

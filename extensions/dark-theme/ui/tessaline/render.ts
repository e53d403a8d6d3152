import { createVNode } from './create-vnode.ts';
import type { Child } from './types.ts';
import { VirtualDOM } from './vdom.ts';
import type { VNodeBase } from './vnodes/base.ts';
import { ContainerVNode } from './vnodes/container.ts';

interface Root {
  vdom: VirtualDOM;
  /** The latest drawing, which the next one is compared with. */
  vnode: VNodeBase | null;
}

const roots = new WeakMap<Node, Root>();

/** Draws children into an element; a missing child empties it. */
export function render<Container extends Element>(element: Container, spec: Child): Container {
  const children = Array.isArray(spec) ? spec : [spec];
  realize(element, () => new ContainerVNode(element, children));
  return element;
}

/** Draws an element onto one that is in the page. */
export function sync<Target extends Node>(node: Target, spec: Child): Target {
  realize(node, () => createVNode(spec, null));
  return node;
}

function realize(node: Node, createRootVNode: () => VNodeBase): void {
  const root = getRoot(node);
  const { vdom } = root;
  vdom.restart = () => {
    if (roots.get(node) === root) realize(node, createRootVNode);
  };
  vdom.whenIdle(() => {
    const old = root.vnode;
    root.vnode = createRootVNode();
    vdom.execute(root.vnode, old);
    const { nodes } = root.vnode.context;
    if (nodes.length !== 1 || nodes[0] !== node) throw new Error('Spec does not match the node');
  });
}

function getRoot(node: Node): Root {
  const known = roots.get(node);
  if (known && !known.vdom.isBroken) return known;
  // Nothing can be built upon what a failed drawing has left.
  if (known) node.textContent = '';
  const root = { vdom: new VirtualDOM(node), vnode: null };
  roots.set(node, root);
  return root;
}

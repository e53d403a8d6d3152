/*
 * Draws an element with its attributes and children, and calls the handlers in its props. A first
 * drawing takes over a fitting element of the page or creates one, while an update goes on with
 * the old node's element. In both cases #draw syncs the attributes and stand places the element
 * and creates the child nodes.
 */
import { createElement, XHTML_NS } from '../create-element.ts';
import { syncAttrs } from '../sync-attributes.ts';
import type { ElementProps, NodeSpec } from '../types.ts';
import type { VNodeBase } from './base.ts';
import { DOMVNode } from './dom.ts';

export class ElementVNode extends DOMVNode {
  declare node: Element;
  readonly #spec: NodeSpec;

  constructor(spec: NodeSpec, parent: VNodeBase | null) {
    super(parent);
    this.#spec = spec;
  }

  override matches(other: VNodeBase): boolean {
    return other instanceof ElementVNode && other.#spec.type === this.#spec.type;
  }

  override key(): unknown {
    return this.#spec.props.key;
  }

  override attach(): void {
    const existing = this.#getExistingElement();
    // Only an element that was taken over can hold foreign children, so only then may child nodes
    // take them over and refine remove the rest.
    this.isRefined = !existing;
    this.#draw(existing ?? createElement(this.#spec, this.context.parent), null);
  }

  override update(old: ElementVNode): null {
    this.#draw(old.node, old.#spec.props);
    return null;
  }

  override attached(): void {
    this.refine();
    const { oncreate, onrender } = this.#spec.props;
    oncreate?.(this.node);
    onrender?.(this.node);
  }

  override detached(): void {
    this.#spec.props.onremove?.(this.node);
    // detach leaves the root node in the page, so the attributes drawn on it are taken off here.
    if (this.node === this.context.vdom.rootNode) syncAttrs(this.node, {}, this.#spec.props);
  }

  override updated(): void {
    const { onupdate, onrender } = this.#spec.props;
    onupdate?.(this.node);
    onrender?.(this.node);
  }

  #draw(element: Element, prev: ElementProps | null): void {
    syncAttrs(element, this.#spec.props, prev);
    this.stand(element, this.#spec.children);
  }

  /** An element that was in the page before anything was drawn there; one of another kind goes. */
  #getExistingElement(): Element | null {
    const { node, parent, sibling } = this.context;
    if (node instanceof Element && this.#isLike(node)) return node;
    if (!this.parentVNode?.mayTakeOver()) return null;
    // Looks only at the next element after the sibling, passing over text between them. If its
    // type differs, it is removed and attach creates a new one.
    const candidate = sibling
      ? (sibling as Element | Text).nextElementSibling
      : (parent as Element).firstElementChild;
    if (candidate && this.#isLike(candidate)) return candidate;
    candidate?.remove();
    return null;
  }

  #isLike({ namespaceURI, tagName }: Element): boolean {
    // HTML elements report upper-case names, so DIV is compared as div. In other namespaces case
    // counts, and linearGradient stays as it is.
    return (namespaceURI === XHTML_NS ? tagName.toLowerCase() : tagName) === this.#spec.type;
  }
}

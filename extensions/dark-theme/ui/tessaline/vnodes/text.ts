/*
 * Draws a text as a DOM text node. A first drawing reuses a text node that is already in its
 * place, and an update keeps the old one and changes its data.
 */
import type { VNodeBase } from './base.ts';
import { DOMVNode } from './dom.ts';

export class TextVNode extends DOMVNode {
  readonly #text: string;

  constructor(text: string, parent: VNodeBase | null) {
    super(parent);
    this.#text = text;
  }

  override matches(other: VNodeBase): boolean {
    return other instanceof TextVNode;
  }

  override attach(): void {
    const existing = this.#getExistingNode();
    if (existing) existing.data = this.#text;
    this.stand(existing ?? document.createTextNode(this.#text), []);
  }

  override update(old: TextVNode): null {
    // Equal texts cause no write to the DOM, but stand still runs, since the node may have to
    // move.
    if (old.#text !== this.#text) (old.node as Text).data = this.#text;
    this.stand(old.node, []);
    return null;
  }

  /** A text that was in the page before anything was drawn there. */
  #getExistingNode(): Text | null {
    const { node, parent, sibling } = this.context;
    if (node instanceof Text) return node;
    if (!this.parentVNode?.mayTakeOver()) return null;
    // Only the directly adjacent node counts. Anything else stays for the parent's refine to
    // remove.
    const candidate = sibling ? sibling.nextSibling : parent.firstChild;
    return candidate instanceof Text ? candidate : null;
  }
}

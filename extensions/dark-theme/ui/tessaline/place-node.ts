/** Puts a node right after its sibling, or first, unless it stands there already. */
export function placeNode(node: Node, parent: Node, sibling: Node | null): void {
  if (node.parentNode === parent && node.previousSibling === sibling) return;
  const next = sibling ? sibling.nextSibling : parent.firstChild;
  // Unlike an insertion, a move lets the node keep its focus and its scroll positions.
  if (node.isConnected && parent.isConnected && parent instanceof Element && parent.moveBefore) {
    parent.moveBefore(node as Element, next);
  } else {
    parent.insertBefore(node, next);
  }
}

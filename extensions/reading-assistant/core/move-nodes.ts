/**
 * Moves parts of the page to another place in it. Embedded players go on playing, and links keep the
 * focus, where the browser can do that.
 */
export function moveNodes(
  nodes: readonly Node[],
  parent: ParentNode,
  next: Node | null = null,
): void {
  for (const node of nodes) {
    if ('moveBefore' in parent) parent.moveBefore(node, next);
    else (parent as Node).insertBefore(node, next);
  }
}

/**
 * Detaches a node from its parent and leaves null, undefined or parentless nodes alone.
 */
export function removeNode(node: Node | null | undefined): void {
  node?.parentNode?.removeChild(node);
}

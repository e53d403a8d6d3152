/** The text nodes below `root`, or `root` itself if it is one, in document order. */
export function getTextNodes(root: Node): Text[] {
  if (root instanceof Text) return [root];
  const walker = document.createTreeWalker(root, NodeFilter.SHOW_TEXT);
  const nodes: Text[] = [];
  while (walker.nextNode()) nodes.push(walker.currentNode as Text);
  return nodes;
}

/** Puts `text` into the node in place of all its text, and keeps the tags. */
export function replaceTextInNode(node: Node, text: string): void {
  const [first, ...others] = getTextNodes(node);
  if (!first) {
    node.textContent = text;
    return;
  }
  first.data = text;
  for (const other of others) other.data = '';
}

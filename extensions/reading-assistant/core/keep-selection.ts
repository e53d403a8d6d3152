/**
 * Lets `write` change the page without taking the reader's selection from her: the browser drops it
 * where the text at one of its ends moves into another element.
 */
export function keepSelection(write: () => void): void {
  const selection = getSelection();
  if (selection?.type !== 'Range') {
    write();
    return;
  }
  const { anchorNode, anchorOffset, focusNode, focusOffset } = selection;
  write();
  if (!anchorNode?.isConnected || !focusNode?.isConnected) return;
  if (selection.anchorNode === anchorNode && selection.focusNode === focusNode) return;
  selection.setBaseAndExtent(anchorNode, anchorOffset, focusNode, focusOffset);
}

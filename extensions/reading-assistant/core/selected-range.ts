/** Gives what the reader has selected in the page, or what "Find in page" has found. */
export function getSelectedRange(): Range | undefined {
  const selection = getSelection();
  if (selection?.type !== 'Range') return undefined;
  const range = selection.getRangeAt(0);
  // Not in the assistant's own layer.
  return document.body.contains(range.commonAncestorContainer) ? range : undefined;
}

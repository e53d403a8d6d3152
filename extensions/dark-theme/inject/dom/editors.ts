/**
 * Whether an element is part of what a user edits, or an editor shows. The page saves that markup, and
 * its editor draws anew whatever somebody else changes there: we must leave nothing in it.
 */
export function isInEditor(element: Element): boolean {
  return document.designMode === 'on' || element.closest('[contenteditable]') !== null;
}

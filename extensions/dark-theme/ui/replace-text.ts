/*
 * Swaps the text of a text area while keeping the reader's place. Caret, scroll and line positions
 * are all worked out from the old text before the new one is set, because setting the value can
 * move them.
 */
import { followLines } from './follow-lines.ts';

/** Shows a new text. Caret and scroll stay with their lines, wherever these are now. */
export function replaceText(area: HTMLTextAreaElement, text: string): void {
  const { value, selectionStart, selectionEnd, scrollLeft, scrollTop, clientHeight } = area;
  // It takes long when the text is large.
  if (value === text) return;
  const follow = followLines(value, text);
  const newLines = text.split('\n');
  const followPlace = (place: number) => {
    const linesBefore = value.slice(0, place).split('\n');
    const line = follow(linesBefore.length - 1);
    const lineStart = newLines.slice(0, line).reduce((sum, { length }) => sum + length + 1, 0);
    return lineStart + Math.min(linesBefore.at(-1)!.length, newLines[line]!.length);
  };

  const lineHeight = parseFloat(getComputedStyle(area).lineHeight);
  const caretLine = value.slice(0, selectionEnd).split('\n').length - 1;
  const topLine = Math.ceil(scrollTop / lineHeight);
  const isCaretInView = topLine <= caretLine && caretLine * lineHeight < scrollTop + clientHeight;
  // The caret's line holds still on screen if it is in view, else the topmost full line does.
  const seenLine = isCaretInView ? caretLine : topLine;

  area.value = text;
  area.setSelectionRange(followPlace(selectionStart), followPlace(selectionEnd));
  area.scrollTo(scrollLeft, scrollTop + (follow(seenLine) - seenLine) * lineHeight);
}

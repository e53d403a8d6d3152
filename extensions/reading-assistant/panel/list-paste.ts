/**
 * Lists are often copied with one entry a line. A field of one line turns the breaks into blanks and so
 * joins all entries; commas keep them apart.
 */
export function pasteLinesAsList(field: HTMLInputElement): void {
  // Keyboards insert from clipboards of their own, without a paste event.
  field.addEventListener('input', (event) => {
    const { data, isComposing } = event as InputEvent;
    if (!data || isComposing) return;
    // Of the breaks at its end, the field keeps nothing.
    const inserted = data.replace(/\r\n?/g, '\n').replace(/\n+$/, '');
    const entries = inserted.trim().split(/\s*\n\s*/);
    if (entries.length < 2) return;
    const end = field.selectionEnd ?? 0;
    field.setRangeText(entries.join('，'), end - inserted.length, end, 'end');
  });
}

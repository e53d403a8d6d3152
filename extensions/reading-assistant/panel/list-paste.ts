/**
 * Lists are often copied with one entry a line. A field of one line would turn the breaks into
 * blanks and so join all entries; commas keep them apart.
 */
export function pasteLinesAsList(field: HTMLInputElement): void {
  field.addEventListener('paste', (event) => {
    const pasted = event.clipboardData?.getData('text/plain') ?? '';
    const lines = pasted.trim().split(/[\r\n]+/);
    if (lines.length < 2) return;
    event.preventDefault();
    const { selectionStart, selectionEnd } = field;
    const text = lines.map((line) => line.trim()).join('，');
    field.setRangeText(text, selectionStart ?? 0, selectionEnd ?? 0, 'end');
    field.dispatchEvent(new Event('input', { bubbles: true }));
  });
}

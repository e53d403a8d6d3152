/** Chinese keyboards also type wide digits, and people copy the site's counts: "12,345". */
export function toPlainDigits(text: string): string {
  return text.normalize('NFKC').replace(/,(?=\d{3}(?!\d))/g, '');
}

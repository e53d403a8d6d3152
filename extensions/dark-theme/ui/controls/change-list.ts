/**
 * Puts a text in the place of an entry; an empty one removes the entry, one past the end is added.
 * Gives null for a text that the list has already.
 */
export function changeList(values: string[], index: number, text: string): string[] | null {
  return values.includes(text) ? null : values.toSpliced(index, 1, ...(text ? [text] : []));
}

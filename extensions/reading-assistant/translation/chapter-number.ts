/** Whether a text says no more than "Chapter 3" or "第 3 章". */
export function isChapterNumber(text: string): boolean {
  return /^(?:chapter|第)\s*\d+\s*章?$/i.test(text.trim());
}

/**
 * Gives the way from a line of a text of fixes to the same line after they have been sorted and
 * written anew, or to the nearest one above that is still there. Lines are counted from 0.
 */
export function followLines(oldText: string, newText: string): (line: number) => number {
  const newLines = new Map(nameLines(newText).map((name, line) => [name, line]));
  newLines.delete(null);
  const oldNames = nameLines(oldText);
  return (line) => {
    const name = oldNames.slice(0, line + 1).findLast((oldName) => newLines.has(oldName));
    return newLines.get(name ?? null) ?? 0;
  };
}

/**
 * The same line can stand in several fixes, and more than once in one, so its name tells the fix's
 * first site and counts. Blank lines and separators have none.
 */
function nameLines(text: string): (string | null)[] {
  const counts = new Map<string, number>();
  let site = '';
  return text.split('\n').map((line) => {
    const words = line.trim();
    const isSeparator = /^={2,}$/.test(words);
    site = isSeparator ? '' : site || words;
    if (isSeparator || !words) return null;
    const name = `${site}\n${words}`;
    const count = counts.get(name) ?? 0;
    counts.set(name, count + 1);
    return `${name}\n${count}`;
  });
}

const specialCharacters = /["'([{\\]|\/\*/;
const IMPORTANT = ' !important';

/** Visits the wanted declarations of a text that the browser wrote ("name: value; name: value;"). */
export function iterateDeclarationTexts(
  text: string,
  isWanted: (property: string) => boolean,
  visit: (property: string, value: string, important: boolean) => void,
): void {
  const isPlain = !specialCharacters.test(text);
  let start = 0;
  while (start < text.length) {
    const colon = text.indexOf(':', start);
    if (colon < 0) return;
    let end = text.indexOf(';', colon);
    if (end < 0) end = text.length;
    // Most values are plain; only the others are read character by character.
    if (!isPlain && specialCharacters.test(text.slice(colon, end))) {
      end = findValueEnd(text, colon + 1);
    }
    const property = text.slice(start, colon).trim();
    if (isWanted(property)) {
      const value = text.slice(colon + 1, end).trim();
      const important = value.endsWith(IMPORTANT);
      // An empty custom property undoes what refers to it.
      if (value || property.startsWith('--')) {
        visit(property, important ? value.slice(0, -IMPORTANT.length) : value, important);
      }
    }
    start = end + 1;
  }
}

/** A semicolon within a string, brackets or a comment ends nothing. */
function findValueEnd(text: string, start: number): number {
  let depth = 0;
  for (let i = start; i < text.length; i++) {
    switch (text.charAt(i)) {
      case ';':
        if (depth === 0) return i;
        break;
      case '(':
      case '[':
      case '{':
        depth++;
        break;
      case ')':
      case ']':
      case '}':
        depth--;
        break;
      case '"':
      case "'":
        i = findQuoteEnd(text, i);
        break;
      case '/':
        if (text[i + 1] === '*') i = findCommentEnd(text, i);
        break;
      case '\\':
        i++;
        break;
      default:
    }
  }
  return text.length;
}

/** Images within a text are long. */
function findQuoteEnd(text: string, start: number): number {
  const quote = text.charAt(start);
  let end = text.indexOf(quote, start + 1);
  while (end > 0 && isEscaped(text, end)) end = text.indexOf(quote, end + 1);
  return end < 0 ? text.length : end;
}

function isEscaped(text: string, position: number): boolean {
  let start = position;
  while (text[start - 1] === '\\') start--;
  return (position - start) % 2 === 1;
}

function findCommentEnd(text: string, start: number): number {
  const end = text.indexOf('*/', start + 2);
  return end < 0 ? text.length : end + 1;
}

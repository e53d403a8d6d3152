const CODE_SPACE = 32;
const CODE_PLUS = 43;
const CODE_COMMA = 44;
const CODE_MINUS = 45;
const CODE_POINT = 46;
const CODE_SLASH = 47;
const CODE_0 = 48;
const CODE_9 = 57;
const CODE_E = 101;

function isDigit(code: number): boolean {
  return code >= CODE_0 && code <= CODE_9;
}

function isNumberPart(code: number): boolean {
  return (
    isDigit(code) ||
    code === CODE_POINT ||
    code === CODE_MINUS ||
    code === CODE_PLUS ||
    code === CODE_E
  );
}

function isDelimiter(code: number): boolean {
  return code <= CODE_SPACE || code === CODE_COMMA || code === CODE_SLASH;
}

/**
 * The numbers between the parentheses, each brought from its unit to the range of its position.
 * A word that holds an "e", such as "none", reads as NaN.
 */
export function getNumbersFromString(
  text: string,
  ranges: readonly number[],
  units: ReadonlyMap<string, number>,
): number[] {
  const numbers: number[] = [];
  const end = text.length - 1;
  let position = text.indexOf('(') + 1;
  while (position < end) {
    if (!isNumberPart(text.charCodeAt(position))) {
      position++;
      continue;
    }
    const start = position;
    while (position < end && isNumberPart(text.charCodeAt(position))) position++;
    const unitStart = position;
    while (position < end && !isDelimiter(text.charCodeAt(position))) position++;

    const range = ranges[numbers.length] ?? 1;
    const unit = unitStart < position ? units.get(text.slice(unitStart, position)) : undefined;
    const value = parseFloat(text.slice(start, unitStart)) * (unit ? range / unit : 1);
    numbers.push(range > 1 ? Math.round(value) : value);
  }
  return numbers;
}

import { clamp } from '../../shared/numbers.ts';

/** The noughts of the scripts that write numbers with digits of their own; the others follow them. */
const noughts = ['٠', '۰', '०', '০', '౦', '๐'].map((digit) => digit.charCodeAt(0));

const decimalNumber = /^[+-]?(\d+\.?\d*|\.\d+)(e[+-]?\d+)?$/i;

export function formatCoordinate(degrees: number | null): string {
  return degrees === null ? '' : `${degrees}°`;
}

/** Null for a blank text, 0 for one that is no number. */
export function parseCoordinate(text: string, max: number): number | null {
  if (text.trim() === '') return null;
  const numberText = toWesternDigits(text)
    .replace(/[,٫]/, '.')
    .replace('−', '-')
    .replace('°', '')
    .trim();
  const degrees = decimalNumber.test(numberText) ? Number(numberText) : 0;
  return clamp(degrees, -max, max);
}

function toWesternDigits(text: string): string {
  return text.replace(/\p{Nd}/gu, (digit) => {
    const values = noughts.map((nought) => digit.charCodeAt(0) - nought);
    return String(values.find((value) => value >= 0 && value < 10) ?? digit);
  });
}

import { clamp } from '../../shared/numbers.ts';

const decimalNumber = /^[+-]?(\d+\.?\d*|\.\d+)(e[+-]?\d+)?$/i;

export function formatCoordinate(degrees: number | null): string {
  return degrees === null ? '' : `${degrees}°`;
}

/** Null for a blank text, 0 for one that is no number. */
export function parseCoordinate(text: string, max: number): number | null {
  if (text.trim() === '') return null;
  const numberText = text.replace(',', '.').replace('°', '').trim();
  const degrees = decimalNumber.test(numberText) ? Number(numberText) : 0;
  return clamp(degrees, -max, max);
}

import { clamp } from '../../../shared/numbers.ts';

export function formatCoordinate(degrees: number | null): string {
  return degrees === null ? '' : `${degrees}°`;
}

/** Null for a blank text, 0 for one that is no number. */
export function parseCoordinate(text: string, max: number): number | null {
  if (text.trim() === '') return null;
  const degrees = Number(text.replace(',', '.').replace('°', ''));
  return clamp(degrees || 0, -max, max);
}

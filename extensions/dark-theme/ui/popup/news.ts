import { getDuration } from '../../shared/time-windows.ts';
import type { NewsItemRecord } from '../../shared/ui-data.ts';

/** Milliseconds in which the popup can be read before unread news come by themselves. */
export const SLIDE_IN_DELAY = 750;

const FRESH_TIME = getDuration({ days: 30 });

/** An item without a date that can be read is not fresh. */
export function isFresh({ date }: NewsItemRecord): boolean {
  return Date.now() - Date.parse(date) < FRESH_TIME;
}

/** The style that shows an image from the feed. */
export function drawImage(address: string): Record<string, string> {
  return { 'background-image': `url("${CSS.escape(address)}")` };
}

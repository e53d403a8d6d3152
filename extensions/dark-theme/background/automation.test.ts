/*
 * Checks the two functions that decide without side effects: getDarkPeriod, which tells whether it
 * is dark and when to look again, and getAutoState, which turns that answer into a state. Each
 * moment is passed in, so no result hangs on the real clock.
 */
import { expect, test } from 'vitest';
import { AutomationMode, DEFAULT_SETTINGS } from '../shared/settings.ts';
import type { LocationRecord } from '../shared/settings.ts';
import { getAutoState, getDarkPeriod } from './automation.ts';

const { TIME, SYSTEM, LOCATION, NONE } = AutomationMode;
const oslo: LocationRecord = { latitude: 59.9, longitude: 10.7 };
const nowhere: LocationRecord = { latitude: 59.9, longitude: null };

/**
 * Local time, as the TIME mode compares local hours. Months count from zero, so 11 is December.
 */
function at(time: string, day = 10): Date {
  const [hours = 0, minutes = 0] = time.split(':').map(Number);
  return new Date(2026, 11, day, hours, minutes);
}

// The hours come from DEFAULT_SETTINGS, so other defaults there break these rows. The period spans
// midnight: at 23:00 its end lies on the next day, at 8:59 on the same one. Its end is exclusive,
// so 9:00 is light already.
test.each([
  { now: '23:00', isDark: true, nextCheck: at('9:00', 11) },
  { now: '8:59', isDark: true, nextCheck: at('9:00') },
  { now: '9:00', isDark: false, nextCheck: at('18:00') },
  { now: '12:00', isDark: false, nextCheck: at('18:00') },
])('from 18:00 to 9:00 it is dark at $now: $isDark', ({ now, isDark, nextCheck }) => {
  const automation = { ...DEFAULT_SETTINGS.automation, mode: TIME };
  const period = getDarkPeriod({ ...DEFAULT_SETTINGS, automation }, false, at(now));
  expect(period).toEqual({ isDark, nextCheck: nextCheck.getTime() });
});

// The system counts as dark in every row, so a false isDark shows that the mode ignores it. A
// location lacking one coordinate gives light and no next check.
test.each([
  { mode: SYSTEM, location: nowhere, isDark: true, hasNextCheck: false },
  { mode: NONE, location: nowhere, isDark: false, hasNextCheck: false },
  { mode: LOCATION, location: nowhere, isDark: false, hasNextCheck: false },
  { mode: LOCATION, location: oslo, isDark: true, hasNextCheck: true },
])('mode "$mode" with longitude $location.longitude', (row) => {
  const { mode, location, isDark, hasNextCheck } = row;
  const automation = { ...DEFAULT_SETTINGS.automation, mode };
  // A fixed instant in UTC keeps the Oslo row independent of the machine's time zone.
  const midnight = new Date('2026-12-10T00:00Z');
  const period = getDarkPeriod({ ...DEFAULT_SETTINGS, automation, location }, true, midnight);
  expect(period.isDark).toBe(isDark);
  expect(period.nextCheck !== null).toBe(hasNextCheck);
});

test.each([
  { enabled: false, behavior: 'OnOff', isDark: true, state: '' },
  { enabled: true, behavior: 'OnOff', isDark: true, state: 'turn-on' },
  { enabled: true, behavior: 'OnOff', isDark: false, state: 'turn-off' },
  { enabled: true, behavior: 'Scheme', isDark: true, state: 'scheme-dark' },
  { enabled: true, behavior: 'Scheme', isDark: false, state: 'scheme-light' },
] as const)('$behavior, dark $isDark, enabled $enabled: "$state"', (row) => {
  const { enabled, behavior, isDark, state } = row;
  expect(getAutoState({ enabled, behavior, mode: TIME }, isDark)).toBe(state);
});

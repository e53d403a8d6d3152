/*
 * Checks the computed sunrise and sunset times, and the two functions that build on them, at fixed
 * dates, so that no result hangs on the clock. Ordinary days are compared with almanac times
 * within a tolerance, and one day is pinned to the millisecond. Polar days and nights have their
 * own table, since they have no times to compare.
 */
import { expect, test } from 'vitest';
import {
  getSunsetSunriseUTCTime,
  isNightAtLocation,
  nextTimeChangeAtLocation,
} from './sun-times.ts';
import { getDuration } from './time-windows.ts';

const MINUTE = getDuration({ minutes: 1 });

function getMinutes(time: string): number {
  const [hours = 0, minutes = 0] = time.split(':').map(Number);
  return hours * 60 + minutes;
}

// As the almanacs give them for 2024, in UTC.
test.each([
  { place: 'London', at: [51.51, -0.13], day: '12-21', sunrise: '08:04', sunset: '15:53' },
  { place: 'New York', at: [40.71, -74.01], day: '06-20', sunrise: '09:25', sunset: '00:31' },
  { place: 'Tokyo', at: [35.68, 139.69], day: '06-21', sunrise: '19:25', sunset: '10:00' },
  { place: 'Sydney', at: [-33.87, 151.21], day: '12-21', sunrise: '18:41', sunset: '09:05' },
  { place: 'Sydney', at: [-33.87, 151.21], day: '06-21', sunrise: '21:00', sunset: '06:54' },
  { place: 'Buenos Aires', at: [-34.6, -58.38], day: '06-21', sunrise: '11:00', sunset: '20:50' },
  { place: 'Cape Town', at: [-33.93, 18.42], day: '12-21', sunrise: '03:32', sunset: '17:57' },
  { place: 'Reykjavik', at: [64.15, -21.94], day: '06-21', sunrise: '02:55', sunset: '00:03' },
])('the sun over $place on $day', ({ at: [latitude = 0, longitude = 0], day, sunrise, sunset }) => {
  const noon = new Date(`2024-${day}T12:00:00Z`);
  const times = getSunsetSunriseUTCTime(latitude, longitude, noon);
  // Both sides are minutes after 00:00 UTC, without a date. New York's sunset at 00:31 counts as
  // 31, although by UTC it falls before that day's sunrise at 09:25.
  expect(Math.abs(times.sunriseTime / MINUTE - getMinutes(sunrise))).toBeLessThan(2);
  expect(Math.abs(times.sunsetTime / MINUTE - getMinutes(sunset))).toBeLessThan(2);
});

test('gives times to the millisecond', () => {
  // That is 03:17:50.864 and 20:06:18.106 UTC; a change in the formula too small for the
  // two-minute tolerance shows up here.
  expect(getSunsetSunriseUTCTime(52.37, 4.9, new Date('2024-06-20T12:00:00Z'))).toEqual({
    alwaysDay: false,
    alwaysNight: false,
    sunriseTime: 11_870_864,
    sunsetTime: 72_378_106,
  });
});

test.each([
  { place: 'Tromsø', latitude: 69.65, day: '2024-06-21', isNight: false },
  { place: 'Tromsø', latitude: 69.65, day: '2024-12-21', isNight: true },
  { place: 'the South Pole', latitude: -90, day: '2024-06-21', isNight: true },
  { place: 'the South Pole', latitude: -90, day: '2024-12-21', isNight: false },
])('on $day it is always night at $place: $isNight', ({ latitude, day, isNight }) => {
  const noon = new Date(`${day}T12:00:00Z`);
  expect(getSunsetSunriseUTCTime(latitude, 19, noon)).toEqual({
    alwaysDay: !isNight,
    alwaysNight: isNight,
    sunriseTime: 0,
    sunsetTime: 0,
  });
  expect(isNightAtLocation(latitude, 19, noon)).toBe(isNight);
  // With no sunrise or sunset to wait for, the next look is exactly 24 hours on.
  expect(nextTimeChangeAtLocation(latitude, 19, noon)).toBe(noon.getTime() + 1440 * MINUTE);
});

// Amsterdam's night runs over midnight UTC, from 20:06 to 03:17, while New York's lies within one
// UTC day, from 00:30 to 09:24. At 21:00 and at New York's 12:00 both changes of the day have
// passed, so the earlier one is taken a day later.
test.each([
  { place: 'Amsterdam', at: [52.37, 4.9], time: '12:00', isNight: false, next: '20T20:06' },
  { place: 'Amsterdam', at: [52.37, 4.9], time: '21:00', isNight: true, next: '21T03:17' },
  { place: 'Amsterdam', at: [52.37, 4.9], time: '02:00', isNight: true, next: '20T03:17' },
  { place: 'New York', at: [40.71, -74], time: '12:00', isNight: false, next: '21T00:30' },
  { place: 'New York', at: [40.71, -74], time: '02:00', isNight: true, next: '20T09:24' },
])(
  'at $time UTC over $place it is night: $isNight, until $next',
  ({ at: [latitude = 0, longitude = 0], time, isNight, next }) => {
    const date = new Date(`2024-06-20T${time}:00Z`);
    expect(isNightAtLocation(latitude, longitude, date)).toBe(isNight);
    const change = new Date(nextTimeChangeAtLocation(latitude, longitude, date));
    // Compares down to the minute and ignores the seconds.
    expect(change.toISOString()).toContain(`2024-06-${next}`);
  },
);

import { getDuration, isInTimeIntervalUTC } from './time-windows.ts';

export interface SunTimesRecord {
  /** The sun doesn't set on that day. */
  alwaysDay: boolean;
  /** The sun doesn't rise on that day. */
  alwaysNight: boolean;
  /** In milliseconds after 00:00 UTC, like `sunsetTime`; 0 in polar day and night. */
  sunriseTime: number;
  sunsetTime: number;
}

const HOUR = getDuration({ hours: 1 });
const DAY = getDuration({ days: 1 });

/** The sun's centre at sunrise and sunset: half a disc and the air's refraction below the horizon. */
const ZENITH = 90 + 50 / 60;

const toRadians = (degrees: number) => (degrees * Math.PI) / 180;
const toDegrees = (radians: number) => (radians * 180) / Math.PI;
const sin = (degrees: number) => Math.sin(toRadians(degrees));
const cos = (degrees: number) => Math.cos(toRadians(degrees));
const tan = (degrees: number) => Math.tan(toRadians(degrees));

/** Brings a value that left the range by less than its size back into 0 to `range`. */
function wrap(value: number, range: number): number {
  if (value > range) return value - range;
  return value < 0 ? value + range : value;
}

function getDayOfYear(date: Date): number {
  const dayBeforeYear = Date.UTC(date.getUTCFullYear(), 0, 0);
  return Math.floor((date.getTime() - dayBeforeYear) / DAY);
}

/**
 * The method of the "Almanac for Computers" (United States Naval Observatory, 1990), good to a
 * minute or two away from the poles.
 */
function getSunEvent(
  event: 'sunrise' | 'sunset',
  latitude: number,
  longitude: number,
  date: Date,
): number | 'polarDay' | 'polarNight' {
  const longitudeHour = longitude / 15;
  const approximateHour = event === 'sunrise' ? 6 : 18;
  const days = getDayOfYear(date) + (approximateHour - longitudeHour) / 24;

  const meanAnomaly = 0.9856 * days - 3.289;
  const trueLongitude = wrap(
    meanAnomaly + 1.916 * sin(meanAnomaly) + 0.02 * sin(2 * meanAnomaly) + 282.634,
    360,
  );

  const rightAscension = wrap(toDegrees(Math.atan(0.91764 * tan(trueLongitude))), 360);
  const quadrantShift = (Math.floor(trueLongitude / 90) - Math.floor(rightAscension / 90)) * 90;
  const rightAscensionHour = (rightAscension + quadrantShift) / 15;

  const sinDeclination = 0.39782 * sin(trueLongitude);
  const cosDeclination = Math.cos(Math.asin(sinDeclination));
  const cosHourAngle =
    (cos(ZENITH) - sinDeclination * sin(latitude)) / (cosDeclination * cos(latitude));
  if (cosHourAngle > 1) return 'polarNight';
  if (cosHourAngle < -1) return 'polarDay';

  const angle = toDegrees(Math.acos(cosHourAngle));
  const hourAngle = (event === 'sunrise' ? 360 - angle : angle) / 15;
  const localHour = hourAngle + rightAscensionHour - 0.06571 * days - 6.622;
  return Math.round(wrap(localHour - longitudeHour, 24) * HOUR);
}

export function getSunsetSunriseUTCTime(
  latitude: number,
  longitude: number,
  date: Date,
): SunTimesRecord {
  const sunriseTime = getSunEvent('sunrise', latitude, longitude, date);
  const sunsetTime = getSunEvent('sunset', latitude, longitude, date);
  if (typeof sunriseTime === 'number' && typeof sunsetTime === 'number') {
    return { alwaysDay: false, alwaysNight: false, sunriseTime, sunsetTime };
  }
  const alwaysDay = sunriseTime === 'polarDay' || sunsetTime === 'polarDay';
  return { alwaysDay, alwaysNight: !alwaysDay, sunriseTime: 0, sunsetTime: 0 };
}

function getTimeOfUTCDay(date: Date): number {
  return date.getTime() - getStartOfUTCDay(date);
}

function getStartOfUTCDay(date: Date): number {
  return Date.UTC(date.getUTCFullYear(), date.getUTCMonth(), date.getUTCDate());
}

export function isNightAtLocation(latitude: number, longitude: number, date = new Date()): boolean {
  const { alwaysDay, alwaysNight, sunriseTime, sunsetTime } = getSunsetSunriseUTCTime(
    latitude,
    longitude,
    date,
  );
  if (alwaysDay || alwaysNight) return alwaysNight;
  return isInTimeIntervalUTC(sunsetTime, sunriseTime, getTimeOfUTCDay(date));
}

/** The timestamp of the next sunrise or sunset; in polar day and night, of a look a day later. */
export function nextTimeChangeAtLocation(
  latitude: number,
  longitude: number,
  date = new Date(),
): number {
  const { alwaysDay, alwaysNight, sunriseTime, sunsetTime } = getSunsetSunriseUTCTime(
    latitude,
    longitude,
    date,
  );
  if (alwaysDay || alwaysNight) return date.getTime() + DAY;

  const time = getTimeOfUTCDay(date);
  const earlier = Math.min(sunriseTime, sunsetTime);
  const later = Math.max(sunriseTime, sunsetTime);
  const next = [earlier, later].find((change) => time <= change) ?? earlier + DAY;
  return getStartOfUTCDay(date) + next;
}

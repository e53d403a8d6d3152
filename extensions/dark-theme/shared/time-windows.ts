export interface DurationRecord {
  days?: number;
  hours?: number;
  minutes?: number;
  seconds?: number;
}

/** Hours and minutes. */
type ClockTime = [number, number];

export function getDuration({
  days = 0,
  hours = 0,
  minutes = 0,
  seconds = 0,
}: DurationRecord): number {
  return (((days * 24 + hours) * 60 + minutes) * 60 + seconds) * 1000;
}

export function getDurationInMinutes(duration: DurationRecord): number {
  return getDuration(duration) / getDuration({ minutes: 1 });
}

/** Reads a valid clock time such as "9:00" or "18:00". */
function parse24HTime(text: string): ClockTime {
  const [hours = 0, minutes = 0] = text.split(':').map((part) => parseInt(part, 10));
  return [hours, minutes];
}

function compareTime(a: ClockTime, b: ClockTime): -1 | 0 | 1 {
  const difference = a[0] - b[0] || a[1] - b[1];
  return Math.sign(difference) as -1 | 0 | 1;
}

function getLocalTime(date: Date): ClockTime {
  return [date.getHours(), date.getMinutes()];
}

/** Whether the local time lies in the daily window; the start minute does, the end minute doesn't. */
export function isInTimeIntervalLocal(
  startText: string,
  endText: string,
  date = new Date(),
): boolean {
  const start = parse24HTime(startText);
  const end = parse24HTime(endText);
  const time = getLocalTime(date);
  const isAfterStart = compareTime(time, start) >= 0;
  const isBeforeEnd = compareTime(time, end) < 0;
  const wrapsMidnight = compareTime(start, end) > 0;
  return wrapsMidnight ? isAfterStart || isBeforeEnd : isAfterStart && isBeforeEnd;
}

/**
 * When the daily window next begins or ends, as a timestamp; none when it is empty. A boundary in
 * the current minute has passed.
 */
export function nextTimeInterval(
  startText: string,
  endText: string,
  date = new Date(),
): number | null {
  const boundaries = [parse24HTime(startText), parse24HTime(endText)].toSorted(compareTime);
  const [first, second] = boundaries as [ClockTime, ClockTime];
  if (compareTime(first, second) === 0) return null;

  const time = getLocalTime(date);
  const nextToday = boundaries.find((boundary) => compareTime(time, boundary) < 0);
  const day = date.getDate() + (nextToday ? 0 : 1);
  return new Date(date.getFullYear(), date.getMonth(), day, ...(nextToday ?? first)).getTime();
}

/**
 * Whether the moment lies between two others, all in milliseconds after 00:00 UTC. Only an interval
 * around midnight includes its bounds.
 */
export function isInTimeIntervalUTC(start: number, end: number, moment: number): boolean {
  if (end < start) return moment <= end || start <= moment;
  return start < moment && moment < end;
}

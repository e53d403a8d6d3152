/** Reads "H:MM" in a day of 24 hours, or of 12 with "am" or "pm". What is unreadable counts as 0. */
export function parseTime(text: string): [hours: number, minutes: number] {
  const [hoursText = '', minutesText = ''] = text.split(':');
  const hours = parseUpTo(23, hoursText);
  return [hours + getHalfDayShift(text, hours), parseUpTo(59, minutesText)];
}

/** As settings hold it: "H:MM". */
export function to24HTime(text: string): string {
  const [hours, minutes] = parseTime(text);
  return `${hours}:${padTwo(minutes)}`;
}

/** As a time field shows it: "HH:MM". */
export function toLong24HTime(text: string): string {
  return parseTime(text).map(padTwo).join(':');
}

function getHalfDayShift(text: string, hours: number): number {
  const half = /([ap])\.?m\.?$/.exec(text.trim().toLowerCase())?.[1];
  if (half === 'a' && hours === 12) return -12;
  return half === 'p' && hours < 12 ? 12 : 0;
}

function parseUpTo(max: number, text: string): number {
  const value = parseInt(text, 10);
  return value >= 0 && value <= max ? value : 0;
}

function padTwo(value: number): string {
  return String(value).padStart(2, '0');
}

const MONTHS = [
  'January',
  'February',
  'March',
  'April',
  'May',
  'June',
  'July',
  'August',
  'September',
  'October',
  'November',
  'December',
];

/** Gives the Chinese for "March 5, 2025"; any other text stays. */
export function translateEnglishDate(text: string): string {
  const [, name = '', day = '', year] = /(\w+)\s(\d{1,2}),\s(\d{4})/.exec(text) ?? [];
  const month = MONTHS.indexOf(name) + 1;
  return month > 0 ? `${year} 年 ${month} 月 ${day.padStart(2, '0')} 日` : text;
}

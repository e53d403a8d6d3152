import { monthMap } from '../../core/month-map.ts';

/** Gives the Chinese for "March 5, 2025"; any other text stays. */
export function translateEnglishDate(text: string): string {
  const [, name = '', day = '', year] = /(\w+)\s(\d{1,2}),\s(\d{4})/.exec(text) ?? [];
  const month = monthMap[name.slice(0, 3)];
  return month ? `${year} 年 ${month} 月 ${day.padStart(2, '0')} 日` : text;
}

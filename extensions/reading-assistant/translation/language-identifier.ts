/**
 * Identifies a text's language within the page. Many scripts belong to one language alone; for the
 * others a statistical identifier decides, which is built at first use.
 */
import { isTraditionalChinese } from './chinese-script.ts';

/** Its name in the log. */
export const IDENTIFIER_NAME = 'ELD';

export const UNDETERMINED = 'und';

/** Traditional Chinese, for which ISO 639-3 has no code of its own. */
export const TRADITIONAL_CHINESE = 'cmn-Hant';

const LANGUAGE_OF_SCRIPT: [language: string, letters: RegExp][] = [
  ['kor', /\p{Script=Hangul}/gu],
  ['tha', /\p{Script=Thai}/gu],
  ['ell', /\p{Script=Greek}/gu],
  ['heb', /\p{Script=Hebrew}/gu],
  ['ben', /\p{Script=Bengali}/gu],
  ['guj', /\p{Script=Gujarati}/gu],
  ['pan', /\p{Script=Gurmukhi}/gu],
  ['kan', /\p{Script=Kannada}/gu],
  ['mal', /\p{Script=Malayalam}/gu],
  ['sin', /\p{Script=Sinhala}/gu],
  ['tam', /\p{Script=Tamil}/gu],
  ['tel', /\p{Script=Telugu}/gu],
];

/** Gives an ISO 639-3 code, or "und" when the text doesn't tell. Fails if it cannot be loaded. */
export async function identifyLanguage(text: string, minLength = 3): Promise<string> {
  const letters = text.match(/\p{L}/gu)?.join('') ?? '';
  if (letters.length < minLength) return UNDETERMINED;
  return identifyByScript(letters) ?? (await identifyByStatistics(text, letters));
}

/** Decides when more than half of the letters belong to one language's script. */
function identifyByScript(letters: string): string | null {
  const isMost = (count: number) => count * 2 > letters.length;
  const kana = count(letters, /[\p{Script=Hiragana}\p{Script=Katakana}]/gu);
  if (isMost(kana + count(letters, /\p{Script=Han}/gu))) {
    // A Chinese text may hold a stray の.
    if (kana * 10 > letters.length) return 'jpn';
    return isTraditionalChinese(letters) ? TRADITIONAL_CHINESE : 'cmn';
  }
  return LANGUAGE_OF_SCRIPT.find(([, script]) => isMost(count(letters, script)))?.[0] ?? null;
}

function count(text: string, pattern: RegExp): number {
  return text.match(pattern)?.length ?? 0;
}

/** So few words, as in titles, prove nothing. */
const MOST_UNPROVEN_WORDS = 5;

async function identifyByStatistics(text: string, letters: string): Promise<string> {
  const isPlain = /^[a-z]+$/i.test(letters);
  const words = text.match(/[\p{L}'’]+/gu) ?? [];
  if (isPlain && words.length <= MOST_UNPROVEN_WORDS) return 'eng';
  const { eld } = await import('eld/extrasmall');
  const result = eld.detect(text);
  const scores = result.getScores();
  const isNearlyEnglish = (scores['en'] ?? 0) >= 0.9 * (scores[result.language] ?? Infinity);
  const isSure = result.isReliable();
  // Names and tags can look like any language, yet most of the site is in English.
  if ((isNearlyEnglish || !isSure) && isPlain) return 'eng';
  return (isSure && ISO_639_3[result.language]) || UNDETERMINED;
}

/** The identifier's own codes. It cannot tell Malay from Indonesian, which far more people write. */
const ISO_639_3: Record<string, string> = {
  am: 'amh',
  ar: 'ara',
  az: 'aze',
  be: 'bel',
  bg: 'bul',
  bn: 'ben',
  ca: 'cat',
  cs: 'ces',
  da: 'dan',
  de: 'deu',
  el: 'ell',
  en: 'eng',
  es: 'spa',
  et: 'est',
  eu: 'eus',
  fa: 'fas',
  fi: 'fin',
  fr: 'fra',
  gu: 'guj',
  he: 'heb',
  hi: 'hin',
  hr: 'hrv',
  hu: 'hun',
  hy: 'hye',
  is: 'isl',
  it: 'ita',
  ja: 'jpn',
  ka: 'kat',
  kn: 'kan',
  ko: 'kor',
  ku: 'kur',
  lo: 'lao',
  lt: 'lit',
  lv: 'lav',
  ml: 'mal',
  mr: 'mar',
  ms: 'ind',
  nl: 'nld',
  no: 'nor',
  or: 'ori',
  pa: 'pan',
  pl: 'pol',
  pt: 'por',
  ro: 'ron',
  ru: 'rus',
  sk: 'slk',
  sl: 'slv',
  sq: 'sqi',
  sr: 'srp',
  sv: 'swe',
  ta: 'tam',
  te: 'tel',
  th: 'tha',
  tl: 'tgl',
  tr: 'tur',
  uk: 'ukr',
  ur: 'urd',
  vi: 'vie',
  yo: 'yor',
  zh: 'cmn',
};

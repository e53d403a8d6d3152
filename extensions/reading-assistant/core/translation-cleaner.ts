/** Removes the debris of language-model replies: echoed instructions, notes, stray blanks. */

const IDEOGRAPHS = '\\u4E00-\\u9FFF\\u3400-\\u4DBF\\u2E80-\\u2EFF\\uF900-\\uFAFF';
const LATIN_LETTER = '[a-zA-Z\\u00C0-\\u024F]';
const APOSTROPHE = `(?<=${LATIN_LETTER}|\\s)\\u2019(?=${LATIN_LETTER})`;
/** Typographic quotes and the ellipsis count as boundaries of Chinese text. */
const BOUNDARY = `(?!${APOSTROPHE})[${IDEOGRAPHS}\\u2018-\\u201D\\u2026]`;
const CJK = `[${IDEOGRAPHS}\\u2018-\\u201D\\u2026\\u3000-\\u303F\\uFF00-\\uFFEF\\u30FB]`;
const LATIN_RUN = '[a-zA-Z0-9_.-]+';
const INLINE_NAMES = 'em|strong|span|b|i|u';
const SIMPLE_TAG = `</?(?:${INLINE_NAMES})>`;

const META_KEYWORDS = [
  '原文',
  '输出',
  '说明',
  '润色',
  '语境',
  '遵守',
  '指令',
  'Original text',
  'Output',
  'Note',
  'Stage',
  'Strategy',
  'Polish',
  'Retain',
  'Glossary',
  'Adherence',
];

const ESCAPED_TWICE = /&amp;(?=(?:nbsp|amp|lt|gt|quot|#39);)/g;
const NO_BREAK_SPACE = /&nbsp;|\u00A0/g;
const ATTRIBUTES = /(<[a-z][^\s<>]*)((?:\s+[^\s<>="]+="[^"]*")+)/gi;
const ATTRIBUTES_NUMBER = /(<[^\s<>]+) (\d+)(?=[\s/>])/g;

const CHINESE = new RegExp(`[${IDEOGRAPHS}]`);
const ECHOED_LINE = new RegExp(`^\\s*(?:\\d+\\.\\s*)?(?:${META_KEYWORDS.join('|')})[:：\\s]`, 'i');
const LINE_BREAK_AT_END = /<br\b[^>]*>\s*$/i;
/** Not the beginning of a decimal number. */
const LEADING_LIST_NUMBER = /^\s*(\d+)\.(?!\d)\s*/;
const TRANSLATORS_NOTE = /\s*[(（](?:原文|译文|说明|保留|注释|译注|注)[:：\s][^()（）]*?[)）]\s*/g;
/** By its beginning a name such as "br" opens a pair too. */
const LOOSE_INLINE_PAIR = new RegExp(`(<(${INLINE_NAMES})[^>]*>)([^]*?)(</\\2>)`, 'g');
const INLINE_PAIR = new RegExp(`(<(${INLINE_NAMES})(?:\\s[^>]*)?>)([^]*?)(</\\2>)`, 'g');
const CHINESE_THEN_LATIN = new RegExp(`(${BOUNDARY}(?:${SIMPLE_TAG})*)(${LATIN_RUN})`, 'g');
/** Tried from its first letter only: from each of them, a scream that fills a page would take minutes. */
const LATIN_THEN_CHINESE = new RegExp(
  `(?<![a-zA-Z0-9_.-])(${LATIN_RUN})((?:${SIMPLE_TAG})*${BOUNDARY})`,
  'g',
);
/** A ’ before a letter is an apostrophe, as in "rock ’n’ roll". */
const BLANKS_INSIDE_QUOTES = /(?<=[“‘「『])\s+|\s+(?=[”」』]|’(?![a-z]))/gi;
const BLANKS_BETWEEN_CJK = new RegExp(
  `(?<=${CJK}(?:${SIMPLE_TAG})*)\\s+(?=(?:${SIMPLE_TAG})*${CJK})`,
  'g',
);

const END_PUNCTUATION = /[.!?。！？]$/;
const TRAILING_END_PUNCTUATION = /[.!?。！？\s]+$/;
const OPENING_QUOTES = /^["'“‘「『]+/;
const CLOSING_QUOTES = /["'”’」』]+$/;

export const AdvancedTranslationCleaner = {
  /**
   * Cleans the text of a unit's markup, in which tags that belong to the text are escaped. A number
   * that `original` has too is no debris, nor is a remark where `original` has as many brackets.
   */
  clean(markup: unknown, original = ''): string {
    if (typeof markup !== 'string') return '';
    const attributes: string[] = [];
    const text = markup
      .replace(ATTRIBUTES, (_tag, start: string, list: string) => {
        return `${start} ${attributes.push(list) - 1}`;
      })
      .replace(ESCAPED_TWICE, '&')
      .replace(NO_BREAK_SPACE, ' ')
      .split('\n')
      .filter((line, i, lines) => !ECHOED_LINE.test(line) || isOwnLine(line, lines[i - 1]))
      .join('\n')
      .replace(TRANSLATORS_NOTE, (note, _start, all: string) =>
        countBrackets(all) > countBrackets(original) ? '' : note,
      );
    // Between Chinese characters blanks are debris; other scripts set their words apart with them.
    const result = CHINESE.test(text)
      ? cleanChinese(text, original)
      : moveBlanksOutOfInlinePairs(text).replace(/\s+/g, ' ');
    return result
      .replace(ATTRIBUTES_NUMBER, (_tag, start: string, index: string) => {
        return start + attributes[Number(index)];
      })
      .trim();
  },

  /** Removes quotes and end punctuation that the original title does not have. */
  cleanTitle(translation: unknown, original: string): string {
    const title = this.smartStripPunctuation(translation, original);
    const trimmed = original.trim();
    if (OPENING_QUOTES.test(trimmed) || CLOSING_QUOTES.test(trimmed)) return title;
    return title.replace(OPENING_QUOTES, '').replace(CLOSING_QUOTES, '');
  },

  /** Removes end punctuation that the original does not have. */
  smartStripPunctuation(translation: unknown, original = ''): string {
    if (typeof translation !== 'string') return '';
    const text = translation.trim();
    return END_PUNCTUATION.test(original.trim())
      ? text
      : text.replace(TRAILING_END_PUNCTUATION, '');
  },
};

/** A work's own lines, such as "Note: I own nothing.", are parted by line breaks in its markup. */
function isOwnLine(line: string, previous = ''): boolean {
  return LINE_BREAK_AT_END.test(line) || LINE_BREAK_AT_END.test(previous);
}

function countBrackets(text: string): number {
  return text.match(/[(（]/g)?.length ?? 0;
}

function cleanChinese(text: string, original: string): string {
  const unnumbered = text.replace(LEADING_LIST_NUMBER, (found, number: string) =>
    original.includes(number) ? found : '',
  );
  return separateScripts(trimInlinePairs(unnumbered))
    .replace(BLANKS_INSIDE_QUOTES, '')
    .replace(/\s+/g, ' ')
    .replace(BLANKS_BETWEEN_CJK, '');
}

function trimInlinePairs(text: string): string {
  return text.replace(
    LOOSE_INLINE_PAIR,
    (_pair, opening: string, _name, content: string, closing: string) =>
      opening + trimInlinePairs(content).trim() + closing,
  );
}

function moveBlanksOutOfInlinePairs(text: string): string {
  return text.replace(
    INLINE_PAIR,
    (_pair, opening: string, _name, content: string, closing: string) => {
      const inside = moveBlanksOutOfInlinePairs(content);
      const before = /^\s/.test(inside) ? ' ' : '';
      const after = /\s$/.test(inside) ? ' ' : '';
      return before + opening + inside.trim() + closing + after;
    },
  );
}

function separateScripts(text: string): string {
  return text.replace(CHINESE_THEN_LATIN, '$1 $2').replace(LATIN_THEN_CHINESE, '$1 $2');
}

/**
 * The marks that stand for glossary terms while a text is at a translation service: short enough to
 * survive, odd enough to be left alone.
 */
const PREFIX = 'ytr_';
const LENGTH = 5;
const LENGTH_IN_WORDS = 'five';

/** Scripts join letters or keep them apart with these; they show nothing themselves. */
const JOINERS = '\\u200C\\u200D';
const LOOSE_LETTERS = PREFIX.slice(0, -1).split('').join(`[${JOINERS}]*`);
const LOOSE_DIGITS = `\\d(?:[${JOINERS}]*\\d){${LENGTH - 1}}`;

const EXAMPLE = PREFIX + '123456789'.slice(0, LENGTH);

export const PlaceholderConfig = {
  prefix: PREFIX,
  length: LENGTH,
  exampleString: EXAMPLE,

  /** Finds placeholders that a service changed slightly ("YTR - 12345"); see `fromDigits`. */
  fuzzyForm: new RegExp(`${LOOSE_LETTERS}[\\s_\\-－＿—${JOINERS}]*(${LOOSE_DIGITS})`, 'gi'),

  /** The placeholder whose digits the fuzzy form captured. */
  fromDigits: (digits: string): string => PREFIX + digits.replace(/\D/g, ''),

  /** The line of the prompt that tells a language model to keep them. */
  instructionText: `- **Placeholder Preservation:** If an item contains special placeholders in the format \`${PREFIX}\` followed by ${LENGTH_IN_WORDS} digits (e.g., \`${EXAMPLE}\`), you MUST preserve these placeholders exactly as they are. DO NOT translate, modify, or delete them.`,

  generate(): string {
    const digits = Math.floor(Math.random() * 10 ** LENGTH);
    return PREFIX + String(digits).padStart(LENGTH, '0');
  },
};

/**
 * Finds the few rules of a glossary that can match a text, however many there are: those of which
 * some form stands at a place where a match may begin.
 */

/** Forms are grouped by their first characters, so that a text is compared with few of them. */
const LONGEST_KEY = 4;

export const WORD_CHARACTER = /[a-z\d]/i;

interface IndexedForm {
  form: string;
  /** The rule's place among all. */
  position: number;
}

export class RuleIndex<Rule> {
  #rules: Rule[];
  #forms = new Map<string, IndexedForm[]>();

  /** `getForms` gives the texts with which a match of the rule may begin. */
  constructor(rules: Rule[], getForms: (rule: Rule) => string[]) {
    this.#rules = rules;
    for (const [position, rule] of rules.entries()) {
      for (const form of getForms(rule)) this.#add(foldCase(form), position);
    }
  }

  /** The rules that can match, in their order. */
  find(text: string): Rule[] {
    const found = new Set<number>();
    const folded = foldCase(text);
    let isInWord = false;
    for (let start = 0; start < folded.length; start++) {
      const wasInWord = isInWord;
      isInWord = WORD_CHARACTER.test(text[start]!);
      // No match begins within a word.
      if (isInWord && wasInWord) continue;
      for (let length = 1; length <= LONGEST_KEY; length++) {
        for (const { form, position } of this.#forms.get(folded.slice(start, start + length)) ??
          []) {
          if (folded.startsWith(form, start)) found.add(position);
        }
      }
    }
    return [...found].toSorted((a, b) => a - b).map((position) => this.#rules[position]!);
  }

  #add(form: string, position: number): void {
    const key = form.slice(0, LONGEST_KEY);
    const forms = this.#forms.get(key);
    if (forms) forms.push({ form, position });
    else if (key !== '') this.#forms.set(key, [{ form, position }]);
  }
}

/**
 * Equal for all texts that a rule may take for equal. Lower case alone would part "ς" from "σ",
 * upper case alone the Kelvin sign from "k".
 */
function foldCase(text: string): string {
  return convertInPlace(
    convertInPlace(text, (part) => part.toLowerCase()),
    (part) => part.toUpperCase(),
  );
}

/** Keeps every character at its place: the lower-case form of "İ" is longer than the letter. */
export function convertInPlace(text: string, convert: (part: string) => string): string {
  const converted = convert(text);
  if (converted.length === text.length) return converted;
  return text.replace(/./gsu, (letter) => {
    const convertedLetter = convert(letter);
    return convertedLetter.length === letter.length ? convertedLetter : letter;
  });
}

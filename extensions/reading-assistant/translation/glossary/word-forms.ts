interface WordFormOptions {
  /** Writes the plural of an all-upper-case word in upper case. */
  preserveCase?: boolean;
  forceLowerCase?: boolean;
}

/** The word and, if it ends in a letter, its English plural. */
export function generateWordForms(
  word: string,
  { preserveCase = false, forceLowerCase = false }: WordFormOptions = {},
): Set<string> {
  if (word === '') return new Set();
  if (!/[a-z]$/i.test(word)) return new Set(forceLowerCase ? [word, word.toLowerCase()] : [word]);
  const plural = getPlural(word);
  if (forceLowerCase) return new Set([word.toLowerCase(), plural.toLowerCase()]);
  const isUpperCase = word === word.toUpperCase();
  return new Set([word, preserveCase && isUpperCase ? plural.toUpperCase() : plural]);
}

function getPlural(word: string): string {
  if (/(?<![aeiou])y$/i.test(word)) return `${word.slice(0, -1)}ies`;
  return word + (/([sxz]|[cs]h)$/i.test(word) ? 'es' : 's');
}

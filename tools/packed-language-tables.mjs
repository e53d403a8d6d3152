// The language identifier's tables are half a million small objects in a row. As one string they take
// half the room, and a page that never identifies a language doesn't pay for building them.

/** @typedef {Record<string, Record<number, number>>} Ngrams letters → language number → score */

const LICENSE_NOTE = `/*! eld, Copyright 2023 Nito T.M., Apache License 2.0,
https://www.apache.org/licenses/LICENSE-2.0 (its tables are packed here) */`;

/** An esbuild plugin that packs the tables of `eld/extrasmall`. */
export const packedLanguageTables = {
  name: 'packed-language-tables',
  /** @param {import('esbuild').PluginBuild} plugin */
  setup(plugin) {
    plugin.onLoad(
      { filter: /[\\/]eld[\\/]src[\\/]ngrams[\\/]extrasmall\.js$/ },
      async ({ path }) => {
        // oxlint-disable-next-line no-unsanitized/method -- esbuild found the file in our packages
        const { ngramsData } = await import(path);
        const { ngrams, ...rest } = ngramsData;
        const contents = `${LICENSE_NOTE}
${String(unpackNgrams)}
export const ngramsData = {
  ...${JSON.stringify(rest)},
  ngrams: unpackNgrams(${JSON.stringify(packNgrams(ngrams))}),
};`;
        return { contents, loader: 'js' };
      },
    );
  },
};

/**
 * One line for each set of scores: the scores, then all letters that have them. A score is three
 * characters: the language's, counted from "0", and two digits in base 36.
 *
 * @param {Ngrams} ngrams
 */
export function packNgrams(ngrams) {
  /** @type {Map<string, string[]>} */
  const groups = new Map();
  for (const [letters, scores] of Object.entries(ngrams)) {
    const packedScores = Object.entries(scores).map(packScore).join('');
    const group = groups.get(packedScores);
    if (group) group.push(letters);
    else groups.set(packedScores, [letters]);
  }
  return Array.from(groups, ([scores, letters]) => [scores, ...letters].join('\t')).join('\n');
}

/** @param {[string, number]} score */
function packScore([language, score]) {
  return String.fromCharCode(48 + Number(language)) + score.toString(36).padStart(2, '0');
}

/**
 * Travels into the bundle as text, so it may use nothing from outside itself.
 *
 * @param {string} packed
 * @returns {Ngrams}
 */
export function unpackNgrams(packed) {
  /** @type {Ngrams} */
  const ngrams = {};
  for (const line of packed.split('\n')) {
    const [packedScores = '', ...group] = line.split('\t');
    /** @type {Record<number, number>} */
    const scores = {};
    for (let i = 0; i < packedScores.length; i += 3) {
      scores[packedScores.charCodeAt(i) - 48] = parseInt(packedScores.slice(i + 1, i + 3), 36);
    }
    for (const letters of group) ngrams[letters] = scores;
  }
  return ngrams;
}

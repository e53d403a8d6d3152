/** What stands between the words of a name. */
export const WORD_SEPARATORS = /[\s\-－﹣—–]+/;

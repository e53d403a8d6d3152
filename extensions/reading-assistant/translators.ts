/**
 * The translator file: the page translators and the dictionary, apart from the page script. Every
 * module that is exported from here is missing in the remote variant, which finds its names outside.
 */
export * from './localisation/dictionary/index.ts';
export * from './localisation/page-translators/page-translators.ts';

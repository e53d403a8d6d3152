/*
 * Builds the addresses of help pages, in the language of the browser where there is one, and of
 * blog posts.
 */
import { BLOG_URL, HELP_URL } from './build-constants.ts';
import { getUILanguage } from './platform.ts';

const helpLocales = [
  'be',
  'cs',
  'de',
  'en',
  'es',
  'fr',
  'it',
  'ja',
  'nl',
  'pt',
  'ru',
  'sr',
  'tr',
  'zh-CN',
  'zh-TW',
];

export function getHelpURL(): string {
  const language = getUILanguage();
  // "pt-BR" has no exact match and finds "pt" by its beginning. "zh-HK" begins with neither
  // Chinese entry and gets "en".
  const locale =
    helpLocales.find((candidate) => candidate === language) ??
    helpLocales.find((candidate) => language.startsWith(candidate)) ??
    'en';
  return `${HELP_URL}/${locale}/`;
}

export function getBlogPostURL(postId: string): string {
  return `${BLOG_URL}${encodeURIComponent(postId)}/`;
}

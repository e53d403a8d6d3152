import { TRANSLATION_MARKS, TranslationAttribute, TranslationClass } from './translation-marks.ts';

/** The site lets no such attribute into what people write, but the assistant's buttons have it. */
const COPIED = `:is(${TRANSLATION_MARKS}):not([${TranslationAttribute.state}])`;

/**
 * Takes the assistant's classes from the site's own texts: writers copy works out of translated
 * pages. Has to come before any text is marked in earnest.
 */
export function removeCopiedMarks(): void {
  for (const element of document.querySelectorAll(COPIED)) {
    element.classList.remove(...Object.values(TranslationClass));
    if (element.classList.length === 0) element.removeAttribute('class');
  }
}

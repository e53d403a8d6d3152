import { toSelector, TranslationClass } from '../core/translation-marks.ts';

const SOURCE = toSelector(TranslationClass.originalTag, TranslationClass.original);

/** The site's own text of an element, never its translation. */
export function getSourceText(element: Element): string {
  return (element.querySelector(SOURCE) ?? element).textContent.trim();
}

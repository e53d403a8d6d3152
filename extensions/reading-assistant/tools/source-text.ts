import { getOriginalText } from '../core/original-text.ts';

/** The site's own text of a name or label, never its translation. */
export function getSourceText(element: Element): string {
  return getOriginalText(element).trim();
}

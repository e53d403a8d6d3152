/** Parts of the page that nobody reads as text, or that say themselves that they stay as they are. */
const NOT_TRANSLATED =
  '.notranslate, [translate="no"], [style*="display: none"], [style*="display:none"], [aria-hidden="true"]';

/** The inner markup of a unit without the parts that are not translated. */
export function sanitizeForTranslation(unit: Element): string {
  if (!unit.querySelector(NOT_TRANSLATED)) return unit.innerHTML;
  const copy = unit.cloneNode(true) as Element;
  for (const part of copy.querySelectorAll(NOT_TRANSLATED)) part.remove();
  return copy.innerHTML;
}

import { keepReadingPlace } from './reading-place.ts';

/** The page styles hide the originals of translations while the body carries this class. */
export const TRANSLATION_ONLY_CLASS = 'ao3-translation-only';

/** Shows translations after their originals, or alone when the mode is "translation_only". */
export function applyDisplayModeChange(mode: unknown): void {
  const { classList } = document.body;
  const isAlone = mode === 'translation_only';
  // Every page comes by here while it starts, and to find the reading place takes a whole layout.
  if (classList.contains(TRANSLATION_ONLY_CLASS) === isAlone) return;
  keepReadingPlace(() => classList.toggle(TRANSLATION_ONLY_CLASS, isAlone));
}

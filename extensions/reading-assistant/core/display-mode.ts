import { keepReadingPlace } from './reading-place.ts';

/** The page styles hide the originals of translations while the body carries this class. */
const TRANSLATION_ONLY_CLASS = 'ao3-translation-only';

/** Shows translations after their originals, or alone when the mode is "translation_only". */
export function applyDisplayModeChange(mode: unknown): void {
  keepReadingPlace(() => {
    document.body.classList.toggle(TRANSLATION_ONLY_CLASS, mode === 'translation_only');
  });
}

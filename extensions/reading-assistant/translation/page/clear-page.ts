import { keepReadingPlace } from '../../core/reading-place.ts';
import { TranslationAttribute } from '../../core/translation-marks.ts';
import { deepCleanup } from './clean-up.ts';
import { TitleTranslationManager } from './titles.ts';
import { clearAllUnits } from './unit-mode/base-controller.ts';

const MARKS = [
  TranslationAttribute.state,
  TranslationAttribute.detectedLanguage,
  TranslationAttribute.domIndex,
  TranslationAttribute.rule,
];

/** Ends all runs that translate buttons have started, and makes the page as the site has it. */
export function clearPage(): void {
  keepReadingPlace(() => {
    clearAllUnits();
    TitleTranslationManager.clearAll();
    deepCleanup(document.body, true);
  });
  for (const mark of MARKS) {
    for (const element of document.querySelectorAll(`[${mark}]`)) element.removeAttribute(mark);
  }
}

import { TranslationAttribute } from '../../../core/translation-marks.ts';
import { LanguageDetectionManager } from '../../language-detection.ts';
import { getTargetRule } from '../target-rules.ts';
import type { UnitTranslationController } from './base-controller.ts';

/** Finds the source language of a region, and notes it there. */
export async function detectRegionLanguage(region: Element): Promise<string> {
  const rule = getTargetRule(region);
  const { detectedLang } = await LanguageDetectionManager.processContainer(region, rule, 'unit');
  region.setAttribute(TranslationAttribute.detectedLanguage, detectedLang);
  return detectedLang;
}

/** A run ends without the text in closed `details`; another one follows when the reader opens them. */
export function followOpenedDetails(region: Element, controller: UnitTranslationController): void {
  const follow = ({ target }: Event) => {
    const isOpened = target instanceof HTMLDetailsElement && target.open;
    if (isOpened && controller.state === 'complete') void controller.start();
  };
  region.addEventListener('toggle', follow, { capture: true });
}

import { TranslationAttribute } from '../../../core/translation-marks.ts';
import { LanguageDetectionManager } from '../../language-detection.ts';
import { createErrorDisplay } from '../error-display.ts';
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

/** Shows before a translate button why its run failed, one reason at a time. */
export class RegionError {
  readonly #buttonWrapper: Element;
  #display: HTMLElement | undefined;

  constructor(buttonWrapper: Element) {
    this.#buttonWrapper = buttonWrapper;
  }

  show(error: unknown, onRetry: () => void): void {
    this.remove();
    const message = error instanceof Error ? error.message : String(error);
    this.#display = createErrorDisplay(message, () => {
      this.remove();
      onRetry();
    });
    this.#buttonWrapper.before(this.#display);
  }

  remove(): void {
    this.#display?.remove();
    this.#display = undefined;
  }
}

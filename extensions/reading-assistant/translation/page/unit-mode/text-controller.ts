import { TranslationAttribute } from '../../../core/translation-marks.ts';
import type { CancellationCheck } from '../../types.ts';
import { deepCleanup, resetFailedUnits } from '../clean-up.ts';
import type { EngineHandle } from '../engine-options.ts';
import { runUniversalTranslationEngine } from '../engine.ts';
import { TitleTranslationManager } from '../titles.ts';
import { createBaseController, type UnitTranslationController } from './base-controller.ts';
import { detectRegionLanguage, followOpenedDetails, RegionError } from './region-run.ts';

interface TextRegion {
  containerElement: Element;
  buttonWrapper: Element;
  originalButtonText: string;
  /** Translates the text only as the reader comes near. */
  isLazyLoad: boolean;
}

/** Translates running text, with the title that belongs to it. */
export function createTranslationController(region: TextRegion): UnitTranslationController {
  const { containerElement, buttonWrapper, originalButtonText, isLazyLoad } = region;
  const titleOwner = TitleTranslationManager.generateId();
  const error = new RegionError(buttonWrapper);
  let engine: EngineHandle | undefined;

  const controller = createBaseController({
    buttonWrapper,
    originalButtonText,
    async onStart(isCancelled, onDone) {
      error.remove();
      try {
        await run(isCancelled, onDone);
      } catch (failure) {
        if (isCancelled()) return;
        onDone();
        error.show(failure, () => void controller.start());
      }
    },
    onPause() {
      engine?.disconnect();
      engine = undefined;
    },
    onClear() {
      deepCleanup(containerElement);
      TitleTranslationManager.clearForController(titleOwner);
      error.remove();
    },
  });

  async function run(isCancelled: CancellationCheck, onDone: () => void): Promise<void> {
    const containerLang = await detectRegionLanguage(containerElement);
    if (isCancelled()) return;
    const title = TitleTranslationManager.getOrPrepareTitle(containerElement, titleOwner);
    title?.tempDiv.setAttribute(TranslationAttribute.detectedLanguage, containerLang);
    const titles = title
      ? [[title.tempDiv, TitleTranslationManager.createRenderer(title, retry)] as const]
      : [];
    engine?.disconnect();
    engine = runUniversalTranslationEngine({
      containerElement,
      containerLang,
      isCancelled,
      onComplete: onDone,
      onRetry: () => retry(...resetFailedUnits(containerElement)),
      useObserver: isLazyLoad,
      prependNodes: titles.map(([unit]) => unit),
      customRenderers: new Map(titles),
    });
  }

  /** A paused run has no engine: it goes on, and finds the units itself. */
  function retry(...units: Element[]): void {
    if (!engine) {
      void controller.start();
      return;
    }
    controller.revive();
    engine.addUnits(units);
  }

  followOpenedDetails(containerElement, controller);
  return controller;
}

/*
 * Starts the universal engine on a region and hands it the hidden unit of the title as an extra
 * node with its own renderer. The title is claimed under an id that lasts as long as the
 * controller, so later runs find the same record. Failed units come back through retry, which adds
 * them to the engine or starts a new run.
 */
import { keepReadingPlace } from '../../../core/reading-place.ts';
import { TranslationAttribute } from '../../../core/translation-marks.ts';
import { deepCleanup, resetFailedUnits } from '../clean-up.ts';
import type { EngineHandle } from '../engine-options.ts';
import { runUniversalTranslationEngine } from '../engine.ts';
import { TitleTranslationManager } from '../titles.ts';
import {
  createBaseController,
  type TranslateButton,
  type UnitTranslationController,
} from './base-controller.ts';
import { detectRegionLanguage, followOpenedDetails } from './region-run.ts';

interface TextRegion extends TranslateButton {
  containerElement: Element;
  /** Translates the text only as the reader comes near. */
  isLazyLoad: boolean;
}

/** Translates running text, with the title that belongs to it. */
export function createTranslationController({
  containerElement,
  isLazyLoad,
  ...button
}: TextRegion): UnitTranslationController {
  const titleOwner = TitleTranslationManager.generateId();
  let engine: EngineHandle | undefined;

  const controller = createBaseController({
    ...button,
    async onStart(isCancelled, onDone) {
      const containerLang = await detectRegionLanguage(containerElement);
      // The run may have been paused during detection; stopping here keeps it from claiming a
      // title or replacing the engine of a newer run.
      if (isCancelled()) return;
      const title = TitleTranslationManager.getOrPrepareTitle(containerElement, titleOwner);
      title?.tempDiv.setAttribute(TranslationAttribute.detectedLanguage, containerLang);
      const titles = title
        ? [[title.tempDiv, TitleTranslationManager.createRenderer(title, retry)] as const]
        : [];
      // A completed run leaves its engine behind, and opening details starts the next one without
      // a pause between.
      engine?.disconnect();
      engine = runUniversalTranslationEngine({
        containerElement,
        containerLang,
        isCancelled,
        onComplete: onDone,
        // One press tries all failed units of the region again, not just the one pressed.
        onRetry: () => keepReadingPlace(() => retry(...resetFailedUnits(containerElement))),
        useObserver: isLazyLoad,
        prependNodes: titles.map(([unit]) => unit),
        customRenderers: new Map(titles),
      });
    },
    onPause() {
      engine?.disconnect();
      engine = undefined;
    },
    // Clears by owner, so titles that other controllers translate stay as they are.
    onClear() {
      deepCleanup(containerElement);
      TitleTranslationManager.clearForController(titleOwner);
    },
  });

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

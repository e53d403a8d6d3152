/*
 * Runs two translations for one button: the tags through the tag engine and the summary through
 * the universal one, side by side. The run is complete only when both have ended, which a shared
 * set of unfinished parts keeps track of. The engine variable exists between a start and the next
 * pause or clearing, and a retry uses it to tell whether it can join the run or must start a new
 * one.
 */
import { Logger } from '../../../core/logger.ts';
import {
  TranslationAttribute,
  TranslationClass,
  TranslationState,
} from '../../../core/translation-marks.ts';
import type { CancellationCheck } from '../../types.ts';
import { deepCleanup, resetFailedUnits, unwrapUnit } from '../clean-up.ts';
import type { EngineHandle } from '../engine-options.ts';
import { runUniversalTranslationEngine } from '../engine.ts';
import { runTagsTranslationEngine } from '../tag-lists.ts';
import { removeState } from '../translation-state.ts';
import {
  createBaseController,
  type TranslateButton,
  type UnitTranslationController,
} from './base-controller.ts';
import { detectRegionLanguage, followOpenedDetails } from './region-run.ts';

interface BlurbRegion extends TranslateButton {
  summaryElement: Element;
  tagsElement: Element;
}

/** Translates the summary of a work in a list, and its tags beside it. */
export function createBlurbTranslationController({
  summaryElement,
  tagsElement,
  ...button
}: BlurbRegion): UnitTranslationController {
  let engine: EngineHandle | undefined;

  const controller = createBaseController({
    ...button,
    async onStart(isCancelled, onDone) {
      resetFailedUnits(summaryElement);
      resetTags(tagsElement);
      const knownFromLang = await detectRegionLanguage(summaryElement);
      if (isCancelled()) return;
      // Both parts are entered before either starts, so that a quick one cannot complete the run
      // alone.
      const unfinished = new Set(['tags', 'summary']);
      const finish = (part: string) => {
        unfinished.delete(part);
        if (unfinished.size === 0) onDone();
      };
      // Enters the part again for a retry, and finishes it even after a failure, because runTags
      // catches the error.
      const translateTags = async (failureMessage: string) => {
        unfinished.add('tags');
        await runTags(tagsElement, isCancelled, knownFromLang, failureMessage);
        finish('tags');
      };
      // Not awaited, so the summary does not wait for the tags.
      void translateTags('标签翻译最终失败');
      engine?.disconnect();
      engine = runUniversalTranslationEngine({
        containerElement: summaryElement,
        containerLang: knownFromLang,
        isCancelled,
        onComplete: () => finish('summary'),
        // With an engine, revive comes before the unit is added: a completed run counts as
        // cancelled until its state is running again. The summary is entered as unfinished anew,
        // so the button waits for it.
        onRetry(unit) {
          unwrapUnit(unit);
          if (!engine) {
            void controller.start();
            return;
          }
          controller.revive();
          unfinished.add('summary');
          engine.addUnits([unit]);
          if (hasFailedTags(tagsElement)) void translateTags('标签翻译重试最终失败');
        },
      });
    },
    // Clearing calls this as well, before onClear, so the engine is disconnected by the time the
    // page is cleaned.
    onPause() {
      engine?.disconnect();
      engine = undefined;
    },
    onClear() {
      deepCleanup(summaryElement);
      deepCleanup(tagsElement);
    },
  });
  followOpenedDetails(summaryElement, controller);
  return controller;
}

/** Tags that fail are only logged: the summary matters more. */
async function runTags(
  containerElement: Element,
  isCancelled: CancellationCheck,
  knownFromLang: string,
  failureMessage: string,
): Promise<void> {
  try {
    await runTagsTranslationEngine({ containerElement, isCancelled, knownFromLang });
  } catch (error) {
    Logger.error('Translation', failureMessage, error);
  }
}

/** Every run translates all tags; those that it had before come from the cache. */
function resetTags(tags: Element): void {
  for (const tag of tags.querySelectorAll(`.${TranslationClass.translatedTag}`)) tag.remove();
  for (const link of tags.querySelectorAll(`[${TranslationAttribute.state}]`)) {
    removeState(link);
  }
}

/**
 * Lets a retry of the summary take the tags along only if one of them is marked as failed.
 */
function hasFailedTags(tags: Element): boolean {
  return tags.querySelector(`[${TranslationAttribute.state}="${TranslationState.error}"]`) !== null;
}

/*
 * Connects a button of its own to a list of tags: each run detects the language, then awaits the
 * tag engine, with no engine handle to keep or disconnect.
 */
import { giveNewChance } from '../../failure-streak.ts';
import { deepCleanup } from '../clean-up.ts';
import { runTagsTranslationEngine } from '../tag-lists.ts';
import {
  createBaseController,
  type TranslateButton,
  type UnitTranslationController,
} from './base-controller.ts';
import { detectRegionLanguage } from './region-run.ts';

interface TagRegion extends TranslateButton {
  containerElement: Element;
}

/** Translates a list of tags. A pause lets the request that is under way end unseen. */
export function createTagsTranslationController({
  containerElement,
  ...button
}: TagRegion): UnitTranslationController {
  return createBaseController({
    ...button,
    async onStart(isCancelled, onDone) {
      giveNewChance();
      const knownFromLang = await detectRegionLanguage(containerElement);
      await runTagsTranslationEngine({ containerElement, isCancelled, knownFromLang });
      // An error skips this line and reaches the base controller, which completes the run and
      // shows the message with a retry.
      onDone();
    },
    onClear: () => deepCleanup(containerElement),
  });
}

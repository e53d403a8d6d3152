import { deepCleanup } from '../clean-up.ts';
import { runTagsTranslationEngine } from '../tag-lists.ts';
import { createBaseController, type UnitTranslationController } from './base-controller.ts';
import { detectRegionLanguage, RegionError } from './region-run.ts';

interface TagRegion {
  containerElement: Element;
  buttonWrapper: Element;
  originalButtonText: string;
}

/** Translates a list of tags. A pause lets the request that is under way end unseen. */
export function createTagsTranslationController(region: TagRegion): UnitTranslationController {
  const { containerElement, buttonWrapper, originalButtonText } = region;
  const error = new RegionError(buttonWrapper);

  const controller = createBaseController({
    buttonWrapper,
    originalButtonText,
    async onStart(isCancelled, onDone) {
      error.remove();
      try {
        const knownFromLang = await detectRegionLanguage(containerElement);
        await runTagsTranslationEngine({ containerElement, isCancelled, knownFromLang });
        onDone();
      } catch (failure) {
        if (isCancelled()) return;
        onDone();
        error.show(failure, () => void controller.start());
      }
    },
    onClear() {
      deepCleanup(containerElement);
      error.remove();
    },
  });
  return controller;
}

export * from './translation-modules.ts';
export { BatchStrategy } from '../../extensions/reading-assistant/translation/page/batch-builder.ts';
export {
  deepCleanup,
  unwrapUnit,
} from '../../extensions/reading-assistant/translation/page/clean-up.ts';
export {
  runUniversalTranslationEngine,
  UniversalEngine,
} from '../../extensions/reading-assistant/translation/page/engine.ts';
export { TRANSLATION_TARGET_RULES } from '../../extensions/reading-assistant/translation/page/target-rules.ts';
export { DomOrderedQueueManager } from '../../extensions/reading-assistant/translation/page/unit-queue.ts';
export { DOMNormalizer } from '../../extensions/reading-assistant/translation/page/units.ts';

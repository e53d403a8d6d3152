// One bundle for the page, so that its modules share their state as in the page script.
export { Logger } from '../../extensions/reading-assistant/core/logger.ts';
export { TranslationCacheDB } from '../../extensions/reading-assistant/core/translation-cache.ts';
export { _preprocessParagraph } from '../../extensions/reading-assistant/translation/glossary/glossary-matching.ts';
export {
  getPreparedGlossaryRules,
  invalidateGlossaryCache,
} from '../../extensions/reading-assistant/translation/glossary/rule-cache.ts';
export { translateParagraphs } from '../../extensions/reading-assistant/translation/paragraph-pipeline.ts';
export { ProfileManager } from '../../extensions/reading-assistant/translation/parameter-profiles.ts';
export { PlaceholderManager } from '../../extensions/reading-assistant/translation/placeholders.ts';
export { TranslationError } from '../../extensions/reading-assistant/translation/translation-error.ts';

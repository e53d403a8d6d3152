export * from './engine-modules.ts';
export { collectSourceTexts } from '../../extensions/reading-assistant/panel/settings/page-source-texts.ts';
export { sha256 } from '../../extensions/reading-assistant/core/sha256.ts';
export { TitleTranslationManager } from '../../extensions/reading-assistant/translation/page/titles.ts';

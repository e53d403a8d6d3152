/** What gives the site's texts their looks, loaded into pages without the extension. */
export { applyDisplayModeChange } from '../../extensions/reading-assistant/core/display-mode.ts';
export { initGlobalStyles } from '../../extensions/reading-assistant/core/page-styles.ts';
export { applyFormatting } from '../../extensions/reading-assistant/tools/reading-format/apply.ts';
export { splitBrParagraphs } from '../../extensions/reading-assistant/core/text-blocks.ts';
export { cleanManualIndents } from '../../extensions/reading-assistant/tools/reading-format/typed-indents.ts';
export { deepCleanup } from '../../extensions/reading-assistant/translation/page/clean-up.ts';

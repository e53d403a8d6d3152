// One bundle for the page, so that its modules share their state as in the page script.
export { GitHubStatusManager } from '../../extensions/reading-assistant/translation/glossary/issue-page-status.ts';
export { importOnlineGlossary } from '../../extensions/reading-assistant/translation/glossary/online-glossaries.ts';
export { checkForGlossaryUpdates } from '../../extensions/reading-assistant/translation/glossary/update-check.ts';

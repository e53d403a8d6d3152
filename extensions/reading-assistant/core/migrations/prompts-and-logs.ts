/*
 * Moves prompts from numbered lists to ID tags, replaces the old validation thresholds, and adapts
 * the debug switch, the log and the source language. What it writes no longer matches what it
 * looks for, so a second run finds nothing more to change.
 */
import { NEW_THRESHOLDS, rewritePrompts, updateProfiles, type Rewording } from './profiles.ts';

const OLD_THRESHOLDS = '10, 0.8, 10, 5';

const NUMBERED_LIST_WORDING: Rewording[] = [
  [
    /translate a numbered list of text segments provided by the user\. These segments can be anything from full paragraphs to single phrases or words\./gi,
    'translate multiple text segments provided by the user. For each segment,',
  ],
  [
    /- Your entire response MUST consist of \*only\* the polished translation from Stage 3, formatted as a numbered list that exactly matches the input's numbering\./gi,
    [
      '- The input consists of multiple segments, each prefixed with an ID tag like [#0], [#1], etc.',
      '- Your entire response MUST consist of *only* the polished translations from Stage 3.',
      '- You MUST prefix each translated segment with its EXACT corresponding ID tag (e.g., [#0] Translated text...).',
    ].join('\n\t\t'),
  ],
  [
    /### Example Input:\s*1\. This is the <em>first<\/em> sentence\.\s*2\. ---\s*3\. Her name is ([^]*?)\.\s*4\. This is the fourth sentence\./gi,
    (_match, name) =>
      [
        '### Example Input:',
        '[#0] This is the <em>first</em> sentence.',
        '[#1] ---',
        `[#2] Her name is ${name}.`,
      ].join('\n\t\t'),
  ],
];

export function upgradePromptsAndLogs(): void {
  // A missing value counts as old, so this key is written even where nobody had set it.
  if (isOldThresholds(GM_getValue('custom_ai_validation_thresholds'))) {
    GM_setValue('custom_ai_validation_thresholds', NEW_THRESHOLDS);
  }
  updateProfiles((profiles) => {
    for (const { params } of profiles) {
      if (!params) continue;
      rewritePrompts(params, ['system_prompt'], NUMBERED_LIST_WORDING);
      if (isOldThresholds(params.validation_thresholds)) {
        params.validation_thresholds = NEW_THRESHOLDS;
      }
      // Fills in only what is missing or null; a chosen effort stays.
      params.reasoning_effort ??= 'default';
    }
  });
  migrateDebugSwitch();
  addTimesToLog();
  if (GM_getValue('from_lang') === 'auto') GM_setValue('from_lang', 'script_auto');
}

function isOldThresholds(value: unknown): boolean {
  return value === undefined || value === OLD_THRESHOLDS;
}

function migrateDebugSwitch(): void {
  const debugMode = GM_getValue('enable_debug_mode');
  if (debugMode === undefined) return;
  GM_setValue('ao3_log_level', debugMode ? 'INFO' : 'OFF');
  GM_deleteValue('enable_debug_mode');
}

/**
 * Logger.cleanOldLogs discards entries without timestampMs, so older entries need one to survive.
 * It comes from their written timestamp, or is the present time if that cannot be parsed.
 */
function addTimesToLog(): void {
  const history = GM_getValue('ao3_log_history');
  if (!Array.isArray(history) || history.every((entry) => entry.timestampMs)) return;
  for (const entry of history) {
    entry.timestampMs ||= Date.parse(entry.timestamp) || Date.now();
  }
  GM_setValue('ao3_log_history', history);
}

import type { LogEntry } from './log-entry.ts';

/** Events on the document, by which parts that do not call each other meet. */
export const CUSTOM_EVENTS = {
  PANEL_STATE_SYNC: 'ao3-panel-state-sync',
  CACHE_UPDATED: 'ao3-cache-updated',
  CLEAR_PAGE_CACHE: 'ao3-clear-current-page-cache',
  MODE_CHANGED: 'ao3-mode-changed',
  AUTO_TRANSLATE_CHANGED: 'ao3-auto-translate-changed',
  FAB_CLICKED: 'ao3-fab-clicked',
  STATUS_LIGHT_TOGGLED: 'ao3-status-light-toggled',
  LOG_ADDED: 'ao3-log-added',
  GLOSSARY_IMPORTED: 'ao3-glossary-imported',
  LAZY_LOAD_MARGIN_CHANGED: 'ao3-lazy-load-margin-changed',
} as const;

export type TranslationMode = 'unit' | 'full_page';

/** What each event carries. Details report values that have already been stored. */
export interface CustomEventDetails {
  'ao3-panel-state-sync': undefined;
  'ao3-cache-updated': undefined;
  'ao3-clear-current-page-cache': undefined;
  'ao3-mode-changed': { mode: TranslationMode };
  'ao3-auto-translate-changed': { enabled: boolean };
  'ao3-fab-clicked': undefined;
  'ao3-status-light-toggled': { show: boolean };
  'ao3-log-added': LogEntry;
  'ao3-glossary-imported': undefined;
  'ao3-lazy-load-margin-changed': undefined;
}

type EventName = keyof CustomEventDetails;

declare global {
  interface DocumentEventMap extends CustomEventMap {}
}

type CustomEventMap = { [Name in EventName]: CustomEvent<CustomEventDetails[Name]> };

export function raiseEvent<Name extends EventName>(
  name: Name,
  ...[detail]: CustomEventDetails[Name] extends undefined ? [] : [CustomEventDetails[Name]]
): void {
  document.dispatchEvent(new CustomEvent(name, { detail }));
}

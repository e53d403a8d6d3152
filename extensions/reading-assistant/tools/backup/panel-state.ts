import { buttonSettings } from '../../core/button-settings.ts';
import type { Setting } from '../../core/setting.ts';
import { coordinate, flag, listOf, record, text } from '../../core/value-guards.ts';
import {
  POST_REPLACE_EDIT_MODE_KEY,
  POST_REPLACE_SELECTED_ID_KEY,
} from '../../translation/glossary/stores.ts';

/** What the panel remembers of its last use, by the names that a backup file gives it. */
export const panelState: Record<string, Pick<Setting, 'key' | 'accept'>> = {
  fabPosition: buttonSettings.place,
  panelPosition: { key: 'ao3_panel_position', accept: record({ x: coordinate, y: coordinate }) },
  panelHasOpened: { key: 'panel_has_been_opened_once', accept: flag },
  exportSelection: { key: 'ao3_export_selection_memory', accept: listOf(text) },
  localGlossarySelectedId: { key: 'ao3_local_glossary_selected_id', accept: text },
  localGlossaryEditMode: { key: 'ao3_local_glossary_edit_mode', accept: text },
  postReplaceSelectedId: { key: POST_REPLACE_SELECTED_ID_KEY, accept: text },
  postReplaceEditMode: { key: POST_REPLACE_EDIT_MODE_KEY, accept: text },
  fabManageMode: { key: 'ao3_fab_manage_mode', accept: text },
  fabManageGesture: { key: 'ao3_fab_manage_gesture', accept: text },
  formattingLastProp: { key: 'formatting_last_prop', accept: text },
  logModalFilter: { key: 'ao3_log_modal_filter', accept: text },
  exportLastFormat: { key: 'ao3_export_last_format', accept: text },
  exportLastAction: { key: 'ao3_export_last_action', accept: text },
  hasSwitchedToFullPageOnce: { key: 'has_switched_to_full_page_once', accept: flag },
  cacheManageMode: { key: 'ao3_cache_manage_mode', accept: text },
};

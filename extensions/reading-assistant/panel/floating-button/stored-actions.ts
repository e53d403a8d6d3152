import type { TranslationMode } from '../../core/custom-events.ts';
import {
  DEFAULT_CONFIG,
  GENERAL_KEYS,
  type FabAction,
  type FabActions,
  type FabGesture,
} from '../../core/defaults.ts';

/** What the reader has set for a gesture, in the current translation mode unless told otherwise. */
export function readFabAction(
  gesture: FabGesture,
  mode = GM_getValue<TranslationMode>('ao3_translation_mode', 'unit'),
): FabAction {
  return readRow(mode)[gesture] || 'none';
}

export function storeFabAction(
  gesture: FabGesture,
  mode: TranslationMode,
  action: FabAction,
): void {
  const row = { ...readRow(mode), [gesture]: action };
  GM_setValue(GENERAL_KEYS.fab_actions, { ...readTable(), [mode]: row });
}

/** The row of unit mode stands in for one that a backup file lacked. */
function readRow(mode: TranslationMode): Partial<FabActions[TranslationMode]> {
  const table = readTable();
  return table[mode] ?? table.unit ?? {};
}

function readTable(): Partial<FabActions> {
  const { fab_actions: fallback } = DEFAULT_CONFIG.GENERAL;
  return GM_getValue<Partial<FabActions>>(GENERAL_KEYS.fab_actions, fallback);
}

import {
  buttonSettings,
  type FabAction,
  type FabActions,
  type FabGesture,
} from '../../core/button-settings.ts';
import type { TranslationMode } from '../../core/custom-events.ts';
import { generalSettings } from '../../core/general-settings.ts';

/** What the reader has set for a gesture, in the current translation mode unless told otherwise. */
export function readFabAction(
  gesture: FabGesture,
  mode = generalSettings.translationMode.read(),
): FabAction {
  return readRow(mode)[gesture] || 'none';
}

export function storeFabAction(
  gesture: FabGesture,
  mode: TranslationMode,
  action: FabAction,
): void {
  const row = { ...readRow(mode), [gesture]: action };
  buttonSettings.actions.save({ ...buttonSettings.actions.read(), [mode]: row });
}

/** The row of unit mode stands in for one that a backup file lacked. */
function readRow(mode: TranslationMode): Partial<FabActions[TranslationMode]> {
  const table = buttonSettings.actions.read();
  return table[mode] ?? table.unit ?? {};
}

/*
 * Lets tests drive the extension's background through the messages of its popup. Every helper ends
 * in `askBackground`, which sends from within the extension and waits for the reply. Settings
 * changes go through `changeSettings`, and `getData` reads the resulting state back.
 */
import type { MessageUItoBG } from '../../extensions/dark-theme/shared/messages.ts';
import { DEFAULT_SETTINGS, DEFAULT_THEME } from '../../extensions/dark-theme/shared/settings.ts';
import type { SettingsChange, ThemeChange } from '../../extensions/dark-theme/shared/settings.ts';
import type { UIDataRecord } from '../../extensions/dark-theme/shared/ui-data.ts';
import { evaluateInBackground } from '../harness/index.ts';

/** Sends a message as the popup does. The background listens only to pages at known addresses. */
export function askBackground(message: MessageUItoBG): Promise<unknown> {
  return evaluateInBackground(
    'noctilumen',
    (request) => {
      // Changes the address without loading a page, so the function goes on and sends from there.
      history.replaceState(null, '', '/ui/popup/index.html');
      return browser.runtime.sendMessage(request);
    },
    message,
  );
}

export async function changeSettings(data: SettingsChange): Promise<void> {
  await askBackground({ type: 'ui-bg-change-settings', data });
}

/** Sets all settings: the defaults with the simplest engine, but for those given. */
export function startWithSettings(settings?: SettingsChange): Promise<void> {
  const theme = { ...DEFAULT_THEME, engine: 'cssFilter' } as const;
  // The given settings come last and win. A given `theme` replaces the whole theme, the simple
  // engine included, as nothing is merged within it.
  return changeSettings({ ...DEFAULT_SETTINGS, theme, ...settings });
}

export function switchExtension(enabled: boolean): Promise<void> {
  return changeSettings({ enabled });
}

export async function setTheme(data: ThemeChange): Promise<void> {
  await askBackground({ type: 'ui-bg-set-theme', data });
}

export async function getData(): Promise<UIDataRecord> {
  // The type of the reply is asserted, not checked.
  const { data } = (await askBackground({ type: 'ui-bg-get-data' })) as { data: UIDataRecord };
  return data;
}

import type { SettingsChange } from '../../shared/settings.ts';
import type { PageBodyProps } from '../page-props.ts';
import { openExtensionPage } from '../services/extension-pages.ts';

/** Also in the popup's own copy: another change before the next data must not undo these. */
export function changeAtOnce({ data, actions }: PageBodyProps, changes: SettingsChange): void {
  actions.changeSettings(changes);
  Object.assign(data.settings, changes);
}

/** By hand, so no automation may switch it back. */
export function toggleExtension({ data, actions }: PageBodyProps, enabled: boolean): void {
  const automation = { ...data.settings.automation, enabled: false };
  actions.changeSettings({ enabled, automation });
}

export async function openSettings(): Promise<void> {
  await openExtensionPage('options');
}

/** Without sites it shows the style sheet for all websites. */
export async function openCSSEditor(sites: string[]): Promise<void> {
  await openExtensionPage('stylesheet-editor', `#${encodeURIComponent(sites.join(' '))}`);
}

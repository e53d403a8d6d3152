import type { PageBodyProps } from '../page-props.ts';
import { openExtensionPage } from '../services/extension-pages.ts';

/** By hand, so no automation may switch it back. */
export function toggleExtension({ data, actions }: PageBodyProps, enabled: boolean): void {
  const automation = { ...data.settings.automation, enabled: false };
  actions.changeSettings({ enabled, automation });
}

export async function openSettings(): Promise<void> {
  await openExtensionPage('options');
}

export async function openCSSEditor(): Promise<void> {
  await openExtensionPage('stylesheet-editor');
}

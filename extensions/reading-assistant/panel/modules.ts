import type { BaseSettingsModule } from './base-module.ts';
import type { SettingsPanelController } from './controller.ts';
import { FormattingModule } from './settings/reading-format.ts';

export interface SettingsModuleEntry {
  /** The id of the module's section; "global-…" for a module on the main page. */
  id: string;
  Module: new (controller: SettingsPanelController, id: string) => BaseSettingsModule;
}

/** In the order in which they are made and follow changes of stored values. */
export const settingsModules: SettingsModuleEntry[] = [
  { id: 'editable-section-formatting', Module: FormattingModule },
];

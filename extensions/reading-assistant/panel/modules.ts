/*
 * Ties the id of a section to the class that runs it. initializeSettingsPanelLogic walks
 * settingsModules from top to bottom, makes an instance of each class with the shared controller
 * and the id, and registers it under that same id before it offers the routes and syncs. The ids
 * also have to agree with the sectionId values in routes.ts, which names every section here except
 * the two that begin with "global-".
 */
import type { BaseSettingsModule } from './base-module.ts';
import type { SettingsPanelController } from './controller.ts';
import { AiSettingsModule } from './settings/ai-parameters.ts';
import { DataSyncModule } from './settings/backup.ts';
import { BlockerSettingsModule } from './settings/blocker-rules.ts';
import { FabManageModule } from './settings/button-actions.ts';
import { CacheSettingsModule } from './settings/cache.ts';
import { DebugModeModule } from './settings/debug.ts';
import { ExportModule } from './settings/export.ts';
import { GeneralSettingsModule } from './settings/general.ts';
import { ExperimentalModule } from './settings/image-proxy.ts';
import { LangDetectModule } from './settings/language-detection.ts';
import { LocalGlossaryModule } from './settings/local-glossaries.ts';
import { OnlineGlossaryModule } from './settings/online-glossaries.ts';
import { PostReplaceModule } from './settings/post-replacement.ts';
import { FormattingModule } from './settings/reading-format.ts';
import { TranslationServiceModule } from './settings/translation-service.ts';

/**
 * One line of the list. The id serves twice, as the key of the registration and as the
 * constructor's second argument, so a module learns its id from here.
 */
export interface SettingsModuleEntry {
  /** The id of the module's section; "global-…" for a module on the main page. */
  id: string;
  /**
   * The class itself and not an instance, so nothing is made when this list is loaded. A class
   * whose constructor needs further arguments does not fit this type.
   */
  Module: new (controller: SettingsPanelController, id: string) => BaseSettingsModule;
}

/** In the order in which they are made and follow changes of stored values. */
export const settingsModules: SettingsModuleEntry[] = [
  { id: 'editable-section-blocker', Module: BlockerSettingsModule },
  { id: 'editable-section-cache-manage', Module: CacheSettingsModule },
  { id: 'editable-section-ai-settings', Module: AiSettingsModule },
  { id: 'editable-section-local-manage', Module: LocalGlossaryModule },
  { id: 'editable-section-online-manage', Module: OnlineGlossaryModule },
  { id: 'editable-section-post-replace', Module: PostReplaceModule },
  { id: 'editable-section-lang-detect', Module: LangDetectModule },
  { id: 'editable-section-debug-mode', Module: DebugModeModule },
  { id: 'editable-section-experimental', Module: ExperimentalModule },
  { id: 'data-sync-actions-container', Module: DataSyncModule },
  { id: 'editable-section-formatting', Module: FormattingModule },
  { id: 'editable-section-export-manage', Module: ExportModule },
  { id: 'editable-section-fab-manage', Module: FabManageModule },
  { id: 'global-general', Module: GeneralSettingsModule },
  { id: 'global-services', Module: TranslationServiceModule },
];

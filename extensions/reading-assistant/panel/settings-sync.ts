import { CUSTOM_EVENTS, raiseEvent } from '../core/custom-events.ts';
import { DEFAULT_CONFIG } from '../core/defaults.ts';
import { applyDisplayModeChange } from '../core/display-mode.ts';
import { refreshBlocker } from '../tools/blocker/page-blocking.ts';
import { normalizeAllApiKeys } from '../tools/normalize-api-keys.ts';
import { invalidateGlossaryCache } from '../translation/glossary/rule-cache.ts';
import { applyFormatting } from '../tools/reading-format/apply.ts';

export type BlockerRefresh = 'full' | 'incremental';

/** What has changed in the stored settings. */
export interface ChangedSettings {
  glossary?: boolean;
  /** True stands for "full". */
  blocker?: BlockerRefresh | boolean;
  formatting?: boolean;
  displayMode?: boolean;
  /** The open panel reads everything again. */
  ui?: boolean;
}

/** Makes the page follow settings that this page has just stored. */
export const SettingsSyncManager = {
  sync({ blocker, glossary, formatting, displayMode, ui }: ChangedSettings): void {
    if (blocker) refreshBlocker(blocker === true ? 'full' : blocker);
    if (glossary) invalidateGlossaryCache();
    if (formatting) applyFormatting();
    if (displayMode) {
      const { translation_display_mode: fallback } = DEFAULT_CONFIG.GENERAL;
      applyDisplayModeChange(GM_getValue('translation_display_mode', fallback));
    }
    if (ui) raiseEvent(CUSTOM_EVENTS.PANEL_STATE_SYNC);
  },

  syncGlossary(updateUI = true): void {
    this.sync({ glossary: true, ui: updateUI });
  },

  syncBlocker(mode: BlockerRefresh = 'full'): void {
    this.sync({ blocker: mode });
  },

  syncUI(): void {
    this.sync({ ui: true });
  },

  /** After a backup has been restored. */
  syncAll(): void {
    normalizeAllApiKeys();
    this.sync({ glossary: true, blocker: 'full', formatting: true, displayMode: true, ui: true });
  },
};

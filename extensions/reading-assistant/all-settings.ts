import { buttonSettings } from './core/button-settings.ts';
import { cacheSettings } from './core/cache-settings.ts';
import { generalSettings } from './core/general-settings.ts';
import type { Setting } from './core/setting.ts';
import { blockerSettings } from './tools/blocker/page-blocking.ts';
import { templateSettings } from './tools/export/template-settings.ts';
import { formatSettings } from './tools/reading-format/apply.ts';
import { glossarySettings, replacementSetting } from './translation/glossary/stores.ts';
import { serviceSettings } from './translation/service-settings.ts';

/** What pages share of the reader's settings, and what a backup file may bring. */
export const allSettings: Setting[] = [
  ...Object.values(generalSettings),
  ...Object.values(buttonSettings),
  ...Object.values(cacheSettings),
  ...Object.values(glossarySettings),
  ...Object.values(templateSettings),
  replacementSetting,
  ...serviceSettings,
  ...formatSettings,
  ...blockerSettings,
];

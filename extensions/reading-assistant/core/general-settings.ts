import { CUSTOM_EVENTS, raiseEvent, type TranslationMode } from './custom-events.ts';
import { applyDisplayModeChange } from './display-mode.ts';
import { featureSettings, readTranslateButtonSwitch } from './feature-switches.ts';
import { imageProxySettings } from './image-proxy.ts';
import { logSettings } from './logger.ts';
import { Setting } from './setting.ts';
import { flag, oneOf, text } from './value-guards.ts';

/** What a backup file holds as "通用设置". A new setting is a row here and a control in the panel. */
export const generalSettings = {
  ...featureSettings,
  ...logSettings,
  ...imageProxySettings,

  service: new Setting('transEngine', 'google_translate', text),
  /** "script_auto" has each text's language detected, "auto" leaves it to the service. */
  sourceLanguage: new Setting('from_lang', 'script_auto', text),
  targetLanguage: new Setting('to_lang', 'zh-CN', text),
  languageDetector: new Setting('lang_detector', 'eld', text),
  translationMode: new Setting<TranslationMode>(
    'ao3_translation_mode',
    'unit',
    oneOf('unit', 'full_page'),
    followMode,
  ),
  /** In full-page mode. */
  translatesAtOnce: new Setting('ao3_auto_translate', false, flag),
  displayMode: new Setting<string>(
    'translation_display_mode',
    'bilingual',
    oneOf('bilingual', 'translation_only'),
    applyDisplayModeChange,
  ),
  /** The button itself follows, as the panel does. */
  showsButton: new Setting('show_fab', true, flag),
  showsStatusLight: new Setting('show_status_light', true, flag, (show) =>
    raiseEvent(CUSTOM_EVENTS.STATUS_LIGHT_TOGGLED, { show }),
  ),
  lastRoute: new Setting('ao3_glossary_last_action', '', text),
  hidesPermissionNotice: new Setting('hide_whitelist_prompt', false, flag),
  /** Nothing reads it here, but earlier versions do. */
  hasSavedCustomAddress: new Setting('custom_url_first_save_done', false, flag),
};

function followMode(mode: TranslationMode): void {
  document.body.classList.toggle('ao3-full-page-mode', mode === 'full_page');
  readTranslateButtonSwitch();
}

import { CUSTOM_EVENTS, raiseEvent, type TranslationMode } from '../../core/custom-events.ts';
import { DEFAULT_CONFIG } from '../../core/defaults.ts';
import { applyDisplayModeChange } from '../../core/display-mode.ts';
import { FeatureSet } from '../../core/feature-switches.ts';
import { ALL_LANG_OPTIONS } from '../../translation/languages.ts';
import { clearTranslations } from '../../translation/page/translation-mode.ts';
import { transDesc } from '../../translation/page/unit-mode/translate-buttons.ts';
import { BaseSettingsModule } from '../base-module.ts';
import { createSelect, createSwitchRow, setValue, type Choice } from '../controls.ts';
import { createButton, createElement } from '../../core/create-element.ts';

const MODE_KEY = 'ao3_translation_mode';
const AUTO_TRANSLATE_KEY = 'ao3_auto_translate';
const HAS_SWITCHED_KEY = 'has_switched_to_full_page_once';

const languages: Choice[] = ALL_LANG_OPTIONS.map(([value, text]) => ({ value, text }));
/** Sources that name no language. */
const AUTOMATIC_SOURCES: Choice[] = [
  { value: 'script_auto', text: '自动检测' },
  { value: 'auto', text: '自主判断' },
];

/** The switch for translations, the languages, and how translations are shown. */
export class GeneralSettingsModule extends BaseSettingsModule {
  readonly #switch = createSwitchRow({ id: 'setting-master-switch', label: '' });
  readonly #from = createSelect({
    id: 'setting-from-lang',
    label: '原文语言',
    choices: [...AUTOMATIC_SOURCES, ...languages],
  });
  readonly #swap = createButton({ id: 'swap-lang-btn', title: '互换' }, '⇄');
  readonly #to = createSelect({ id: 'setting-to-lang', label: '目标语言', choices: languages });
  readonly #display = createSelect({
    id: 'setting-display-mode',
    label: '显示模式',
    choices: [
      { value: 'bilingual', text: '双语对照' },
      { value: 'translation_only', text: '仅译文' },
    ],
  });
  override readonly elements = [
    this.#switch.group,
    createElement(
      'div',
      { className: 'language-swap-container' },
      this.#from.group,
      this.#swap,
      this.#to.group,
    ),
    this.#display.group,
  ];

  override onInit(): void {
    const { control: from } = this.#from;
    const { control: to } = this.#to;
    const { control: display } = this.#display;
    this.#switch.control.addEventListener('change', () => this.#switchTranslation());
    from.addEventListener('change', () => {
      GM_setValue('from_lang', from.value);
      this.controller.syncAllModules();
    });
    to.addEventListener('change', () => {
      GM_setValue('to_lang', to.value);
      this.controller.syncAllModules();
    });
    this.#swap.addEventListener('click', () => {
      GM_setValue('from_lang', to.value);
      GM_setValue('to_lang', from.value);
      this.controller.syncAllModules();
    });
    display.addEventListener('change', () => {
      GM_setValue('translation_display_mode', display.value);
      applyDisplayModeChange(display.value);
    });
  }

  /** Also at the start of each page, whose body says how it is translated. */
  override onSync(): void {
    const { enable_transDesc, from_lang, to_lang, translation_display_mode } =
      DEFAULT_CONFIG.GENERAL;
    const isFullPage = readMode() === 'full_page';
    document.body.classList.toggle('ao3-full-page-mode', isFullPage);
    const label = this.#switch.group.querySelector('label')!;
    label.textContent = isFullPage ? '自动翻译页面' : '显示翻译按钮';
    this.#switch.control.checked = isFullPage
      ? GM_getValue(AUTO_TRANSLATE_KEY, false)
      : GM_getValue('enable_transDesc', enable_transDesc);

    const displayMode = GM_getValue('translation_display_mode', translation_display_mode);
    setValue(this.#from.control, GM_getValue('from_lang', from_lang));
    setValue(this.#to.control, GM_getValue('to_lang', to_lang));
    setValue(this.#display.control, displayMode);
    this.#swap.disabled = AUTOMATIC_SOURCES.some(({ value }) => value === this.#from.control.value);
    applyDisplayModeChange(displayMode);
  }

  override onHeaderDoubleClick(): void {
    this.toggleTranslationMode();
  }

  toggleTranslationMode(): void {
    const mode = readMode() === 'unit' ? 'full_page' : 'unit';
    GM_setValue(MODE_KEY, mode);
    // A whole page often holds several languages, which nobody thinks of at the first time.
    if (mode === 'full_page' && !GM_getValue(HAS_SWITCHED_KEY, false)) {
      GM_setValue(HAS_SWITCHED_KEY, true);
      GM_setValue('from_lang', 'script_auto');
    }
    raiseEvent(CUSTOM_EVENTS.MODE_CHANGED, { mode });
    this.controller.syncAllModules();
  }

  #switchTranslation(): void {
    const isOn = this.#switch.control.checked;
    if (readMode() === 'full_page') {
      GM_setValue(AUTO_TRANSLATE_KEY, isOn);
      raiseEvent(CUSTOM_EVENTS.AUTO_TRANSLATE_CHANGED, { enabled: isOn });
      return;
    }
    GM_setValue('enable_transDesc', isOn);
    FeatureSet.enable_transDesc = isOn;
    if (isOn) transDesc();
    else clearTranslations();
  }
}

function readMode(): TranslationMode {
  return GM_getValue<TranslationMode>(MODE_KEY, 'unit');
}

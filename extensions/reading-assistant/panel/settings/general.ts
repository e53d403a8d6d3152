/*
 * Ties the main translation switch, the language pair and the display mode to the stored general
 * settings. The switch serves two settings, and the translation mode decides which one it shows
 * and changes. Language and mode changes are saved first and then passed to the controller, which
 * syncs the modules; onSync redraws the controls from the stored values. Switching the mode, or
 * translation in full-page mode, is also announced by an event.
 */
import { createButton, createElement } from '../../core/create-element.ts';
import { CUSTOM_EVENTS, raiseEvent } from '../../core/custom-events.ts';
import { FeatureSet } from '../../core/feature-switches.ts';
import { generalSettings } from '../../core/general-settings.ts';
import { ALL_LANG_OPTIONS } from '../../translation/languages.ts';
import { clearTranslations } from '../../translation/page/translation-mode.ts';
import { transDesc } from '../../translation/page/unit-mode/translate-buttons.ts';
import { BaseSettingsModule } from '../base-module.ts';
import { createSelect, createSwitchRow, setValue, type Choice } from '../controls.ts';

const {
  translationMode,
  translatesAtOnce,
  translateButtons,
  sourceLanguage,
  targetLanguage,
  displayMode,
} = generalSettings;
/**
 * Marks in the userscript's storage that full-page mode has been entered before, so the source
 * language is reset just once.
 */
const HAS_SWITCHED_KEY = 'has_switched_to_full_page_once';

const languages: Choice[] = ALL_LANG_OPTIONS.map(([value, text]) => ({ value, text }));
/** Sources that name no language. */
const AUTOMATIC_SOURCES: Choice[] = [
  { value: 'script_auto', text: '自动检测' },
  { value: 'auto', text: '自主判断' },
];

/** The switch for translations, the languages, and how translations are shown. */
export class GeneralSettingsModule extends BaseSettingsModule {
  /**
   * The label is empty here because its text depends on the mode; onSync fills it in.
   */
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
      sourceLanguage.save(from.value);
      this.controller.syncAllModules();
    });
    to.addEventListener('change', () => {
      targetLanguage.save(to.value);
      this.controller.syncAllModules();
    });
    this.#swap.addEventListener('click', () => {
      // Both values come from the selects, not from the settings, so the first save cannot spoil
      // the second. With A as source and B as target, B is saved as source and then A as target.
      sourceLanguage.save(to.value);
      targetLanguage.save(from.value);
      this.controller.syncAllModules();
    });
    display.addEventListener('change', () => displayMode.save(display.value));
  }

  override onSync(): void {
    const isFullPage = translationMode.read() === 'full_page';
    const label = this.#switch.group.querySelector('label')!;
    label.textContent = isFullPage ? '自动翻译页面' : '显示翻译按钮';
    // Full-page mode shows whether pages are translated at once, unit mode whether the translate
    // buttons appear. Each keeps its own value, so changing the mode can flip the switch.
    this.#switch.control.checked = (isFullPage ? translatesAtOnce : translateButtons).read();

    setValue(this.#from.control, sourceLanguage.read());
    setValue(this.#to.control, targetLanguage.read());
    setValue(this.#display.control, displayMode.read());
    // An automatic source cannot become a target, since the target select has no such choice, so
    // swapping is disabled for it. This reads the select and must come after its value is set
    // above.
    this.#swap.disabled = AUTOMATIC_SOURCES.some(({ value }) => value === this.#from.control.value);
  }

  override onHeaderDoubleClick(): void {
    this.toggleTranslationMode();
  }

  toggleTranslationMode(): void {
    // Anything other than "unit" leads to "unit", so an unexpected stored value ends up in a known
    // mode.
    const mode = translationMode.read() === 'unit' ? 'full_page' : 'unit';
    translationMode.save(mode);
    // A whole page often holds several languages, which nobody thinks of at the first time.
    if (mode === 'full_page' && !GM_getValue(HAS_SWITCHED_KEY, false)) {
      GM_setValue(HAS_SWITCHED_KEY, true);
      // Goes back to the setting's default source on the first switch to full-page mode. Later
      // switches keep the language the reader has picked.
      sourceLanguage.save(sourceLanguage.fallback);
    }
    // The new mode, and the source language if it was reset, are already stored when listeners
    // hear of the change.
    raiseEvent(CUSTOM_EVENTS.MODE_CHANGED, { mode });
    this.controller.syncAllModules();
  }

  /**
   * Saves to the setting that belongs to the current mode. Full-page mode passes the change on as
   * an event and stops there; unit mode acts directly, adding the buttons or clearing the
   * translations.
   */
  #switchTranslation(): void {
    const isOn = this.#switch.control.checked;
    if (translationMode.read() === 'full_page') {
      translatesAtOnce.save(isOn);
      raiseEvent(CUSTOM_EVENTS.AUTO_TRANSLATE_CHANGED, { enabled: isOn });
      return;
    }
    translateButtons.save(isOn);
    FeatureSet.enable_transDesc = isOn;
    if (isOn) transDesc();
    else clearTranslations();
  }
}

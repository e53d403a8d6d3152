/*
 * Offers the engines that can detect a text's language and stores the one chosen. A change is
 * saved at once, and onShow sets the select to the stored value.
 */
import { generalSettings } from '../../core/general-settings.ts';
import { IDENTIFIER_NAME } from '../../translation/language-identifier.ts';
import { BaseSettingsModule } from '../base-module.ts';
import { createSection, createSelect, setValue } from '../controls.ts';

const { languageDetector } = generalSettings;

/** Chooses who tells the language of a text. */
export class LangDetectModule extends BaseSettingsModule {
  /**
   * The first choice takes its value from the setting's fallback, so a reader who has chosen
   * nothing sees it selected. The other values are what gets stored, so changing one would orphan
   * earlier choices.
   */
  readonly #detector = createSelect({
    id: 'setting-lang-detector',
    label: '语言检测引擎',
    choices: [
      { value: languageDetector.fallback, text: IDENTIFIER_NAME },
      { value: 'microsoft', text: 'Microsoft' },
      { value: 'google', text: 'Google' },
      { value: 'tencent', text: 'Tencent' },
      { value: 'baidu', text: 'Baidu' },
    ],
  });
  override readonly elements = [createSection(this.id, this.#detector.group)];

  override onInit(): void {
    const { control } = this.#detector;
    control.addEventListener('change', () => languageDetector.save(control.value));
  }

  override onShow(): void {
    setValue(this.#detector.control, languageDetector.read());
  }
}

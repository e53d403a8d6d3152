import { DEFAULT_CONFIG } from '../../core/defaults.ts';
import { IDENTIFIER_NAME } from '../../translation/language-identifier.ts';
import { BaseSettingsModule } from '../base-module.ts';
import { createSection, createSelect, setValue } from '../controls.ts';

const { lang_detector: LOCAL_DETECTOR } = DEFAULT_CONFIG.GENERAL;

/** Chooses who tells the language of a text. */
export class LangDetectModule extends BaseSettingsModule {
  readonly #detector = createSelect({
    id: 'setting-lang-detector',
    label: '语言检测引擎',
    choices: [
      { value: LOCAL_DETECTOR, text: IDENTIFIER_NAME },
      { value: 'microsoft', text: 'Microsoft' },
      { value: 'google', text: 'Google' },
      { value: 'tencent', text: 'Tencent' },
      { value: 'baidu', text: 'Baidu' },
    ],
  });
  override readonly elements = [createSection(this.id, this.#detector.group)];

  override onInit(): void {
    const { control } = this.#detector;
    control.addEventListener('change', () => GM_setValue('lang_detector', control.value));
  }

  override onShow(): void {
    setValue(this.#detector.control, GM_getValue('lang_detector', LOCAL_DETECTOR));
  }
}

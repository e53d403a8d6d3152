/*
 * Edits a table with one action for each pair of translation mode and gesture. The first two
 * selects choose the pair and are remembered in storage; the third shows the action stored for it
 * and changes it. Each change of mode or gesture is stored and then drawn through onShow, which
 * reads everything back.
 */
import type { FabAction, FabGesture } from '../../core/button-settings.ts';
import type { TranslationMode } from '../../core/custom-events.ts';
import { BaseSettingsModule } from '../base-module.ts';
import { createSection, createSelect, fillSelect, setValue } from '../controls.ts';
import { fabActions } from '../floating-button/actions.ts';
import { readFabAction, storeFabAction } from '../floating-button/stored-actions.ts';

const MODE_KEY = 'ao3_fab_manage_mode';
const GESTURE_KEY = 'ao3_fab_manage_gesture';

/** Sets what each gesture on the floating button does, in either translation mode. */
export class FabManageModule extends BaseSettingsModule {
  readonly #mode = createSelect({
    id: 'fab-manage-mode-select',
    label: '翻译模式',
    choices: [
      { value: 'unit', text: '单元翻译模式' },
      { value: 'full_page', text: '整页翻译模式' },
    ],
  });
  readonly #gesture = createSelect({
    id: 'fab-manage-gesture-select',
    label: '操作手势',
    choices: [
      { value: 'click', text: '单击' },
      { value: 'double_click', text: '双击' },
      { value: 'long_press', text: '长按' },
      { value: 'right_click', text: '右击' },
    ],
  });
  readonly #action = createSelect({ id: 'fab-manage-action-select', label: '交互逻辑' });
  override readonly elements = [
    createSection(this.id, this.#mode.group, this.#gesture.group, this.#action.group),
  ];

  override onInit(): void {
    const { control: mode } = this.#mode;
    const { control: gesture } = this.#gesture;
    const { control: action } = this.#action;
    mode.addEventListener('change', () => {
      GM_setValue(MODE_KEY, mode.value);
      // onShow takes mode and gesture from storage and not from the selects, so the new value has
      // to be stored before this.
      this.onShow();
    });
    gesture.addEventListener('change', () => {
      GM_setValue(GESTURE_KEY, gesture.value);
      this.onShow();
    });
    action.addEventListener('change', () => {
      // Stored under the pair that the other two selects show at this moment.
      storeFabAction(
        gesture.value as FabGesture,
        mode.value as TranslationMode,
        action.value as FabAction,
      );
    });
  }

  override onShow(): void {
    const mode = GM_getValue<TranslationMode>(MODE_KEY, 'unit');
    const gesture = GM_getValue<FabGesture>(GESTURE_KEY, 'click');
    let action = readFabAction(gesture, mode);
    // Only a backup file can bring it; without full-page translation it does nothing.
    if (mode === 'unit' && action === 'toggle_translate') {
      action = 'none';
      // The correction is stored too, so that the select and the stored action agree.
      storeFabAction(gesture, mode, action);
    }
    setValue(this.#mode.control, mode);
    setValue(this.#gesture.control, gesture);
    // The entries depend on the mode: toggle_translate is offered for full_page only. They must be
    // in place before the action is selected below.
    fillSelect(
      this.#action.control,
      fabActions.filter(({ value }) => mode === 'full_page' || value !== 'toggle_translate'),
    );
    setValue(this.#action.control, action);
  }
}

/*
 * Builds one settings section from a level choice, a button for the log and a retention choice,
 * and ties it to the Logger. A change goes to the Logger at once, and onShow reads the Logger's
 * config back into the selects, so the module keeps no copy of either value.
 */
import { Logger } from '../../core/logger.ts';
import { BaseSettingsModule } from '../base-module.ts';
import { createPseudoSelect, createSection, createSelect, setValue } from '../controls.ts';
import { LOG_LEVELS, openLogModal } from './log-viewer.ts';

/** Sets what is logged and for how long it is kept, and shows the log. */
export class DebugModeModule extends BaseSettingsModule {
  readonly #level = createSelect({
    id: 'setting-log-level',
    label: '日志级别',
    choices: LOG_LEVELS,
  });
  readonly #viewLogs = createPseudoSelect({
    id: 'btn-view-logs',
    label: '查看日志',
    text: '查看实时日志',
  });
  readonly #retention = createSelect({
    id: 'setting-log-auto-clear',
    label: '自动清理',
    choices: ['1', '3', '7'].map((days) => ({ value: days, text: `${days} 天` })),
  });
  override readonly elements = [
    createSection(this.id, this.#level.group, this.#viewLogs.group, this.#retention.group),
  ];

  override onInit(): void {
    const { control: level } = this.#level;
    const { control: retention } = this.#retention;
    level.addEventListener('change', () => Logger.setLevel(level.value));
    // A select holds text, so "7" becomes the number 7 here; onShow turns the number back into
    // text to match a choice's value.
    retention.addEventListener('change', () => Logger.setAutoClear(Number(retention.value)));
    this.#viewLogs.control.addEventListener('click', openLogModal);
  }

  override onShow(): void {
    setValue(this.#level.control, Logger.config.level);
    setValue(this.#retention.control, String(Logger.config.autoClearDays));
  }
}

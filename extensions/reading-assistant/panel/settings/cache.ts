/*
 * Shows the number of cached translations and offers two modes, clearing by hand and limits for
 * automatic cleanup, of which one group of controls is visible at a time. Both ways of clearing
 * run through showProgress, which reports on the control itself and then raises CACHE_UPDATED. The
 * module listens to that event to count again, so clearing never touches the count directly. The
 * automatic mode here only stores its settings.
 */
import { cacheSettings } from '../../core/cache-settings.ts';
import { createElement } from '../../core/create-element.ts';
import { CUSTOM_EVENTS, raiseEvent } from '../../core/custom-events.ts';
import { Logger } from '../../core/logger.ts';
import { PageNotes } from '../../core/page-notes.ts';
import { toPlainDigits } from '../../core/plain-digits.ts';
import type { Setting } from '../../core/setting.ts';
import { sha256 } from '../../core/sha256.ts';
import { TranslationCacheDB } from '../../core/translation-cache.ts';
import { BaseSettingsModule } from '../base-module.ts';
import { askToConfirm } from '../confirm-dialog.ts';
import {
  createPseudoSelect,
  createSection,
  createSelect,
  createTextField,
  setValue,
  type TextField,
} from '../controls.ts';
import { collectSourceTexts } from './page-source-texts.ts';

const { autoCleanupEnabled, maxItems, maxDays } = cacheSettings;
const MODE_KEY = 'ao3_cache_manage_mode';
const LAST_CLEANUP_KEY = 'ao3_cache_last_cleanup_time';
const RESULT_STAY_MS = 2000;

/** Shows how many translations are kept, deletes them, and sets how long they stay. */
export class CacheSettingsModule extends BaseSettingsModule {
  readonly #mode = createSelect({
    id: 'cache-manage-mode-select',
    label: '清理模式',
    choices: [
      { value: 'manual', text: '手动清理' },
      { value: 'auto', text: '自动清理' },
    ],
  });
  readonly #clearPage = createPseudoSelect({
    id: 'btn-clear-current-page-cache',
    label: '清除缓存',
    text: '当前页面缓存',
  });
  readonly #clearAll = createPseudoSelect({
    id: 'btn-clear-all-cache',
    label: '清除缓存',
    text: '所有翻译缓存',
  });
  readonly #state = createSelect({
    id: 'setting-cache-auto-cleanup-enabled',
    label: '自动清理状态',
    choices: [
      { value: 'true', text: '启用' },
      { value: 'false', text: '禁用' },
    ],
  });
  readonly #maxItems = createLimitField(maxItems, 'max-items', '最大缓存条目');
  readonly #maxDays = createLimitField(maxDays, 'max-days', '超过 n 天未访问');
  readonly #count = createElement('span', { id: 'cache-count-display' }, '已缓存：计算中...');
  readonly #manualGroup = createSection(
    'cache-manage-manual-container',
    this.#clearPage.group,
    this.#clearAll.group,
  );
  readonly #autoGroup = createSection(
    'cache-manage-auto-container',
    this.#state.group,
    this.#maxItems.group,
    this.#maxDays.group,
  );
  override readonly elements = [
    createSection(
      this.id,
      this.#mode.group,
      this.#manualGroup,
      this.#autoGroup,
      createElement('div', { id: 'cache-manage-details-container' }, this.#count),
    ),
  ];

  override onInit(): void {
    const { control: mode } = this.#mode;
    const { control: state } = this.#state;
    mode.addEventListener('change', () => {
      GM_setValue(MODE_KEY, mode.value);
      this.#showMode();
    });
    state.addEventListener('change', () => autoCleanupEnabled.save(state.value === 'true'));
    const { control: clearPage } = this.#clearPage;
    const { control: clearAll } = this.#clearAll;
    clearPage.addEventListener('click', () => void showProgress(clearPage, clearCurrentPage));
    clearAll.addEventListener('click', () => void confirmClearing(clearAll));
    // Going through the click means a request from elsewhere meets the same busy check as the
    // reader's own.
    document.addEventListener(CUSTOM_EVENTS.CLEAR_PAGE_CACHE, () => clearPage.click());
    document.addEventListener(CUSTOM_EVENTS.CACHE_UPDATED, () => {
      // While hidden the count may grow old, since onShow counts again.
      if (this.isShown) void this.updateCountDisplay();
    });
  }

  override onShow(): void {
    // Whatever is stored other than "auto" counts as manual.
    setValue(this.#mode.control, GM_getValue(MODE_KEY, 'manual') === 'auto' ? 'auto' : 'manual');
    this.#showMode();
    void this.updateCountDisplay();
  }

  /**
   * Handles its own failures, because the callers don't wait for it.
   */
  async updateCountDisplay(): Promise<void> {
    try {
      const count = await TranslationCacheDB.count();
      // Zero stands for no cleanup so far and is shown as "从未".
      const time = PageNotes.read(LAST_CLEANUP_KEY, 0);
      const lastCleanup = time ? formatDate(new Date(time)) : '从未';
      this.#count.textContent = `已缓存：${count.toLocaleString()} 项，上次清理：${lastCleanup}`;
    } catch (error) {
      Logger.error('System', '获取缓存统计失败', error);
      this.#count.textContent = '已缓存：统计失败';
    }
  }

  /**
   * The selected mode decides which group is seen. The limits and the state are read from storage
   * again each time, so they show what is really kept.
   */
  #showMode(): void {
    const isAutomatic = this.#mode.control.value === 'auto';
    this.#manualGroup.style.display = isAutomatic ? 'none' : 'flex';
    this.#autoGroup.style.display = isAutomatic ? 'flex' : 'none';
    setValue(this.#state.control, String(autoCleanupEnabled.read()));
    setValue(this.#maxItems.control, String(maxItems.read()));
    setValue(this.#maxDays.control, String(maxDays.read()));
  }
}

function createLimitField(setting: Setting<number>, name: string, label: string): TextField {
  return createTextField({
    id: `setting-input-cache-${name}`,
    buttonId: `setting-btn-cache-${name}-save`,
    label,
    placeholder: String(setting.fallback),
    inputMode: 'numeric',
    save(text) {
      // Reads the leading number only, so "30天" gives 30.
      const limit = Number.parseInt(toPlainDigits(text), 10);
      // Written as a negation so that NaN, from text without a number, is refused along with zero
      // and negative numbers. False tells the field that nothing was saved.
      if (!(limit > 0)) return false;
      setting.save(limit);
    },
  });
}

/** Gives what to tell the reader. */
async function clearCurrentPage(): Promise<string> {
  const texts = await collectSourceTexts();
  // Entries are found by the hash of their source text, so the page's texts are hashed first.
  const hashes = await Promise.all(Array.from(texts, sha256));
  const deleted = await TranslationCacheDB.deleteByTextHashes(hashes);
  // The time of the last cleanup stays as it was when nothing was deleted.
  if (deleted === 0) return '无缓存可清理';
  PageNotes.write(LAST_CLEANUP_KEY, Date.now());
  return `成功清除 ${deleted} 项缓存`;
}

async function confirmClearing(control: HTMLElement): Promise<void> {
  const question = '您确定要清除所有翻译缓存吗？\n注意：此操作无法撤销。';
  // Asked before showProgress, so a refusal leaves the control untouched.
  if (!(await askToConfirm(question))) return;
  await showProgress(control, async () => {
    await TranslationCacheDB.clear();
    PageNotes.write(LAST_CLEANUP_KEY, Date.now());
    return '清理成功';
  });
}

/** Runs a task at a time, whose control tells how it goes. */
async function showProgress(control: HTMLElement, task: () => Promise<string>): Promise<void> {
  // Ignores clicks while the task runs and also while its result is still on show.
  if (control.ariaBusy) return;
  // Taken after the check above, so it is the usual caption and never a progress or result text
  // that would then be put back for good.
  const text = control.textContent;
  control.ariaBusy = 'true';
  control.textContent = '清理中...';
  control.textContent = await task();
  raiseEvent(CUSTOM_EVENTS.CACHE_UPDATED);
  // The result stays for two seconds. Caption and busy mark are reset together, so the next run
  // starts from the usual caption.
  setTimeout(() => {
    control.textContent = text;
    control.ariaBusy = null;
  }, RESULT_STAY_MS);
}

/** "YYYY-MM-DD" in the reader's own time. */
function formatDate(date: Date): string {
  // Months count from 0, so January becomes 1 and is padded to "01".
  const parts = [date.getFullYear(), date.getMonth() + 1, date.getDate()];
  return parts.map((part) => String(part).padStart(2, '0')).join('-');
}

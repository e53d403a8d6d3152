import { CUSTOM_EVENTS, raiseEvent } from './custom-events.ts';
import { Logger } from './logger.ts';
import { runEach } from './run-each.ts';
import type { Setting } from './setting.ts';

const CHANGE_DELAY_MS = 50;
const WAKE_UP_DELAY_MS = 100;

/** Has this page follow settings that another page, a backup file or its own past has changed. */
export const CrossTabSyncManager = {
  settings: [] as Setting[],

  init(settings: Setting[]): void {
    this.settings = settings;
    if (typeof GM_addValueChangeListener !== 'function') {
      console.warn('[Yarrowen] 跨标签页同步初始化失败：缺少 GM_addValueChangeListener 权限。');
      return;
    }
    for (const { key } of settings) {
      GM_addValueChangeListener(key, (_key, _oldValue, _newValue, remote) => {
        if (remote) setTimeout(() => this.handleRemoteChange(key), CHANGE_DELAY_MS);
      });
    }
    window.addEventListener('pageshow', ({ persisted }) => {
      if (persisted) setTimeout(() => this.handleWakeUp(), WAKE_UP_DELAY_MS);
    });
  },

  handleRemoteChange(key: string): void {
    Logger.info('System', `检测到跨标签页配置更改: ${key}`);
    this.refreshMemoryAndUI(key);
  },

  handleWakeUp(): void {
    Logger.info('System', '页面从 BFCache 唤醒，执行全局状态同步');
    this.refreshMemoryAndUI('all');
  },

  /** Applies the stored value of one key, or of every setting for "all". */
  refreshMemoryAndUI(key: string): void {
    const changed = this.settings.filter((setting) => key === 'all' || setting.key === key);
    runEach(changed.map((setting) => () => setting.apply()));
    // The panel and the floating button read what they show.
    raiseEvent(CUSTOM_EVENTS.PANEL_STATE_SYNC);
  },
};

import { CUSTOM_EVENTS, raiseEvent } from './custom-events.ts';
import { AI_PROFILES_KEY, DEFAULT_CONFIG, GENERAL_KEYS } from './defaults.ts';
import { applyDisplayModeChange } from './display-mode.ts';
import { readTranslateButtonSwitch } from './feature-switches.ts';
import { applyImageProxy } from './image-proxy.ts';
import { Logger } from './logger.ts';

/** What this page does when another page has changed one of these stored values. */
export interface SharedSetting {
  keys: string[];
  /** Stands for a value that is not stored when everything is brought up to date. */
  fallback?: unknown;
  /** Called with the new value; undefined when the other page deleted it. */
  apply?: (value: unknown) => void;
}

const CHANGE_DELAY_MS = 50;
const WAKE_UP_DELAY_MS = 100;

const coreSettings: SharedSetting[] = [
  { keys: ['ao3_translation_mode'], apply: readTranslateButtonSwitch },
  {
    keys: ['ao3_log_level'],
    fallback: DEFAULT_CONFIG.GENERAL.log_level,
    apply: (level) => {
      if (typeof level === 'string') Logger.config.level = level;
    },
  },
  {
    keys: ['translation_display_mode'],
    apply: (mode) =>
      applyDisplayModeChange(mode ?? DEFAULT_CONFIG.GENERAL.translation_display_mode),
  },
  { keys: ['enable_img_proxy'], apply: (on) => applyImageProxy(on === true) },
  // Read from the store at each use, so only an open panel has to follow.
  {
    keys: [
      'transEngine',
      'custom_services_list',
      AI_PROFILES_KEY,
      'ao3_auto_translate',
      ...Object.values(GENERAL_KEYS),
    ],
  },
];

/**
 * Keeps this page's memory in step with settings that other pages change, and brings it up to date
 * when the page comes back from the back-forward cache.
 */
export const CrossTabSyncManager = {
  settings: coreSettings,

  /** `settings` are those of the parts that the core knows nothing of. */
  init(settings: SharedSetting[] = []): void {
    if (typeof GM_addValueChangeListener !== 'function') {
      console.warn('[Yarrowen] 跨标签页同步初始化失败：缺少 GM_addValueChangeListener 权限。');
      return;
    }
    this.settings = [...settings, ...coreSettings];
    for (const key of new Set(this.settings.flatMap(({ keys }) => keys))) {
      GM_addValueChangeListener(key, (_key, _oldValue, newValue, remote) => {
        if (remote) setTimeout(() => this.handleRemoteChange(key, newValue), CHANGE_DELAY_MS);
      });
    }
    window.addEventListener('pageshow', ({ persisted }) => {
      if (persisted) setTimeout(() => this.handleWakeUp(), WAKE_UP_DELAY_MS);
    });
  },

  handleRemoteChange(key: string, newValue: unknown): void {
    Logger.info('System', `检测到跨标签页配置更改: ${key}`);
    this.refreshMemoryAndUI(key, newValue);
  },

  handleWakeUp(): void {
    Logger.info('System', '页面从 BFCache 唤醒，执行全局状态同步');
    this.refreshMemoryAndUI('all');
  },

  /** Applies one changed key, or every stored value for "all". */
  refreshMemoryAndUI(key: string, newValue?: unknown): void {
    for (const { keys, fallback, apply } of this.settings) {
      if (key === 'all') apply?.(GM_getValue(keys[0]!, fallback));
      else if (keys.includes(key)) apply?.(newValue);
    }
    raiseEvent(CUSTOM_EVENTS.PANEL_STATE_SYNC);
  },
};

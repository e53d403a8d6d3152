import type { TranslationMode } from './custom-events.ts';

export type FabAction =
  | 'toggle_panel'
  /** Starts or stops full-page translation; offered in full-page mode only. */
  | 'toggle_translate'
  | 'clear_cache'
  | 'export_work'
  | 'none';

export type FabGesture = 'click' | 'double_click' | 'long_press' | 'right_click';

export type FabActions = Record<TranslationMode, Record<FabGesture, FabAction>>;

const DEFAULT_FAB_ACTIONS: FabActions = {
  unit: {
    click: 'toggle_panel',
    double_click: 'none',
    long_press: 'toggle_panel',
    right_click: 'toggle_panel',
  },
  full_page: {
    click: 'toggle_translate',
    double_click: 'none',
    long_press: 'toggle_panel',
    right_click: 'toggle_panel',
  },
};

/**
 * A stored value that equals its default is deleted at start, so every read falls back to these.
 * GENERAL fields are stored under `GENERAL_KEYS`, BLOCKER fields under "ao3_blocker_" + field.
 */
export const DEFAULT_CONFIG = {
  GENERAL: {
    enable_RegExp: true,
    enable_transDesc: false,
    enable_ui_trans: true,
    show_fab: true,
    log_level: 'INFO',
    log_auto_clear: 3,
    translation_display_mode: 'bilingual',
    from_lang: 'script_auto',
    to_lang: 'zh-CN',
    lang_detector: 'eld',
    custom_url_first_save_done: false,
    fab_actions: DEFAULT_FAB_ACTIONS,
  },
  BLOCKER: {
    enabled: true,
    show_reasons: true,
    current_view: 'tags',
    current_sub_view: 'black',
    adv_scope_rel: '1',
    adv_scope_char: '5',
    tags_black: '',
    tags_white: '',
    content_author: '',
    content_title: '',
    content_summary: '',
    content_id: '',
    stats_min_words: '',
    stats_max_words: '',
    stats_min_chapters: '',
    stats_max_chapters: '',
    stats_update: '',
    stats_crossover: '',
    adv_pairing: '',
    adv_char: '',
    adv_lang: '',
  },
  ENGINE: {
    current: 'google_translate',
  },
};

/** The stored key of each general setting. */
export const GENERAL_KEYS: Record<keyof typeof DEFAULT_CONFIG.GENERAL, string> = {
  enable_RegExp: 'enable_RegExp',
  enable_transDesc: 'enable_transDesc',
  enable_ui_trans: 'enable_ui_trans',
  show_fab: 'show_fab',
  log_level: 'ao3_log_level',
  log_auto_clear: 'ao3_log_auto_clear',
  translation_display_mode: 'translation_display_mode',
  from_lang: 'from_lang',
  to_lang: 'to_lang',
  lang_detector: 'lang_detector',
  custom_url_first_save_done: 'custom_url_first_save_done',
  fab_actions: 'ao3_fab_actions',
};

/** The stored list of parameter profiles of the translation services. */
export const AI_PROFILES_KEY = 'ao3_translation_profiles';

export const FORMATTING_PROFILES_KEY = 'ao3_formatting_profiles';
export const FORMATTING_SELECTED_ID_KEY = 'ao3_formatting_selected_id';

export type FormattedRegion = 'work_text' | 'summary' | 'notes' | 'comments' | 'other';

export interface FormatParams {
  /** "original" leaves the site's own indent, "force_indent" sets 2em, anything else removes it. */
  indent: string;
  /** The regions that `indent` applies to. */
  indentElements: FormattedRegion[];
  /** Per cent. */
  fontSize: string;
  /** Pixels. */
  letterSpacing: string;
  lineHeight: string;
  /** Per cent of the width, on each side. */
  margins: string;
}

export const DEFAULT_FORMAT_PARAMS: FormatParams = {
  indent: 'original',
  indentElements: ['work_text'],
  fontSize: '100',
  letterSpacing: '0',
  lineHeight: '1.5',
  margins: '0',
};

/** The parts of a settings backup, in the order in which its dialogs list them. */
export const DATA_CATEGORIES = [
  { id: 'staticKeys', label: '通用设置' },
  { id: 'uiState', label: '界面位置' },
  { id: 'apiKeys', label: 'API Key' },
  { id: 'glossaries', label: '术语表配置' },
  { id: 'postReplace', label: '后处理替换' },
  { id: 'customServices', label: '自定义服务' },
  { id: 'modelSelections', label: '内置模型偏好' },
  { id: 'aiParameters', label: '翻译参数配置' },
  { id: 'blockerSettings', label: '作品屏蔽设置' },
  { id: 'formatting', label: '文章格式方案' },
  { id: 'fabActions', label: '悬浮按钮操作' },
  { id: 'exportTemplates', label: '作品导出模板' },
  { id: 'cacheSettings', label: '缓存清理策略' },
] as const;

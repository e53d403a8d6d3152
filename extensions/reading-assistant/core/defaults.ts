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

/** An entry of the list "更多功能" and the section that it shows. */
export interface Route {
  value: string;
  text: string;
  sectionId: string;
}

/** In the order of the list, which offers only those whose module there is. */
export const routes: Route[] = [
  { value: 'local_manage', text: '设置本地术语表', sectionId: 'editable-section-local-manage' },
  { value: 'online_manage', text: '管理在线术语表', sectionId: 'editable-section-online-manage' },
  { value: 'post_replace', text: '译文后处理替换', sectionId: 'editable-section-post-replace' },
  { value: 'ai_settings', text: '翻译参数自定义', sectionId: 'editable-section-ai-settings' },
  { value: 'lang_detect', text: '原文语言检测项', sectionId: 'editable-section-lang-detect' },
  { value: 'blocker_manage', text: '作品屏蔽配置项', sectionId: 'editable-section-blocker' },
  { value: 'formatting', text: '文章格式调整项', sectionId: 'editable-section-formatting' },
  { value: 'export_manage', text: '作品导出与生成', sectionId: 'editable-section-export-manage' },
  { value: 'cache_manage', text: '翻译缓存管理项', sectionId: 'editable-section-cache-manage' },
  { value: 'fab_manage', text: '悬浮按钮操作项', sectionId: 'editable-section-fab-manage' },
  { value: 'data_sync', text: '数据导入与导出', sectionId: 'data-sync-actions-container' },
  { value: 'debug_mode', text: '调试模式与日志', sectionId: 'editable-section-debug-mode' },
  { value: 'experimental', text: '实验性功能', sectionId: 'editable-section-experimental' },
];

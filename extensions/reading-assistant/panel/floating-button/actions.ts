import type { FabAction } from '../../core/button-settings.ts';
import { CUSTOM_EVENTS, raiseEvent } from '../../core/custom-events.ts';
import { exportOpenWork } from '../settings/export-format-dialog.ts';

/** What a gesture can be set to do. */
interface FabActionEntry {
  value: FabAction;
  text: string;
  run?: (togglePanel: () => void) => void;
}

/** In the order in which the settings offer them. */
export const fabActions: FabActionEntry[] = [
  { value: 'toggle_panel', text: '打开/关闭设置面板', run: (togglePanel) => togglePanel() },
  {
    value: 'toggle_translate',
    text: '触发翻译/清除译文',
    run: () => raiseEvent(CUSTOM_EVENTS.FAB_CLICKED),
  },
  {
    value: 'clear_cache',
    text: '清除当前页面缓存',
    run: () => raiseEvent(CUSTOM_EVENTS.CLEAR_PAGE_CACHE),
  },
  { value: 'export_work', text: '导出当前作品', run: () => void exportOpenWork() },
  { value: 'none', text: '无操作' },
];

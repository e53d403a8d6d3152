import type { SiteFixRecord } from '../../shared/site-fixes/records.ts';
import { TabPanel } from '../controls/tab-panel.ts';
import { Draft } from '../drafts.ts';
import { getComponentContext, m } from '../tessaline/index.ts';
import type { Child } from '../tessaline/index.ts';
import { ConfigEditor } from './config-editor.ts';
import type { DevToolsProps, FixFile } from './devtools-props.ts';
import { PerSiteConfigEditor } from './per-site-config-editor.ts';

/** A data file as a whole, or one fix at a time. */
export function ConfigEditorTabs<Fix extends SiteFixRecord>(
  props: DevToolsProps & FixFile<Fix>,
): Child {
  const { devtools, actions, type } = props;
  const context = getComponentContext()!;
  const store = context.getStore({ activeTabId: 'full-editor' });
  function chooseTab(id: string): void {
    store.activeTabId = id;
    context.refresh();
  }
  return m(
    'div',
    { class: 'config-editor-tabs' },
    m(
      TabPanel,
      { activeTabId: store.activeTabId, onTabChange: chooseTab, isVertical: true },
      m(
        TabPanel.Tab,
        { id: 'full-editor', label: 'Full Editor' },
        m(ConfigEditor, {
          record: devtools,
          text: devtools[type],
          draft: new Draft(type),
          apply: (text) => actions.applyDevFixes(type, text),
          reset: () => actions.resetDevFixes(type),
        }),
      ),
      m(
        TabPanel.Tab,
        { id: 'per-site-editor', label: 'Per Site Editor' },
        m(PerSiteConfigEditor<Fix>, props),
      ),
    ),
  );
}

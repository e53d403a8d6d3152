/*
 * Offers a data file in two tabs, one for its whole text and one for single sites. The chosen tab
 * is kept in the component's store, so a choice needs a refresh to show. The whole text has a
 * draft named by the type alone, while the drafts for single sites are named by their sites as
 * well.
 */
import type { SiteFixRecord } from '../../shared/site-fixes/records.ts';
import { TabPanel } from '../controls/tab-panel.ts';
import { Draft } from '../drafts.ts';
import { getComponentContext, m } from '../tessaline/index.ts';
import type { Child } from '../tessaline/index.ts';
import { ConfigEditor } from './config-editor.ts';
import type { DevToolsProps, FixFile } from './devtools-props.ts';
import { getChangedSites } from './fix-changes.ts';
import { PerSiteConfigEditor } from './per-site-config-editor.ts';

/** A data file as a whole, or one fix at a time. */
export function ConfigEditorTabs<Fix extends SiteFixRecord>(
  props: DevToolsProps & FixFile<Fix>,
): Child {
  const { devtools, actions, type, parse, format } = props;
  const context = getComponentContext()!;
  const store = context.getStore({ activeTabId: 'full-editor' });
  function chooseTab(id: string): void {
    store.activeTabId = id;
    context.refresh();
  }
  // If `applyDevFixes` fails, the loop does not run: the drafts for single sites stay, and the
  // error goes on to the caller.
  async function applyFile(text: string): Promise<void> {
    await actions.applyDevFixes(type, text);
    // What was typed for single sites before must not undo this when it is applied.
    for (const sites of getChangedSites(devtools[type], format(parse(text)))) {
      // Only the drafts of changed sites are dropped, so what was typed for other sites is kept.
      new Draft(type, sites).drop();
    }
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
          apply: applyFile,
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

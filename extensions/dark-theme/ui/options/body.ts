/*
 * Draws the settings page: a header, a vertical row of tabs and the overlay. The tabs are
 * described in a list that is made anew with each draw, and every tab's content is a component
 * that receives the page's own properties. The only state kept here is which tab is active, so
 * data and actions pass straight through to the tabs.
 */
import { AdvancedIcon } from '../controls/icons/advanced-icon.ts';
import { HelpIcon } from '../controls/icons/help-icon.ts';
import { KeyboardIcon } from '../controls/icons/keyboard-icon.ts';
import { ListIcon } from '../controls/icons/list-icon.ts';
import { SettingsIcon } from '../controls/icons/settings-icon.ts';
import { WatchIcon } from '../controls/icons/watch-icon.ts';
import { Overlay } from '../controls/overlay.ts';
import { TabPanel } from '../controls/tab-panel.ts';
import type { PageBodyProps } from '../page-props.ts';
import { PageHeader } from '../page-header.ts';
import { m, useState, withState } from '../tessaline/index.ts';
import type { Child, Component } from '../tessaline/index.ts';
import { AboutTab } from './about-tab.ts';
import { AdvancedTab } from './advanced-tab.ts';
import { AutomationTab } from './automation-tab.ts';
import { GeneralTab } from './general-tab.ts';
import { HotkeysTab } from './hotkeys-tab.ts';
import { SiteListTab } from './site-list-tab.ts';

interface TabDescription {
  id: string;
  label: string;
  icon: Child;
  iconClass: string;
  /**
   * The component itself and not a drawn element, since the page's properties are known only where
   * the list is used. The other fields go to the tab as they are.
   */
  content: Component<PageBodyProps>;
}

export const Body = withState((props: PageBodyProps): Child => {
  // Must be the id of one of the tabs described below. The choice isn't stored, so the page begins
  // with this tab whenever it is opened.
  const { state, setState } = useState({ activeTabId: 'general' });
  return m(
    'body',
    null,
    m(PageHeader, { title: 'Settings' }),
    m(
      'main',
      null,
      m(
        TabPanel,
        {
          activeTabId: state.activeTabId,
          // Setting the state draws the page again with the chosen tab.
          onTabChange: (activeTabId) => setState({ activeTabId }),
          isVertical: true,
        },
        ...describeTabs().map(({ content, ...tab }) => m(TabPanel.Tab, tab, m(content, props))),
      ),
    ),
    m(Overlay),
  );
});

function describeTabs(): TabDescription[] {
  const now = new Date();
  // The watch icon shows the time of the latest draw. No timer moves it on, so at 14:05 it gets 14
  // and 5 and keeps them until the page is drawn again.
  const clock = { hours: now.getHours(), minutes: now.getMinutes(), color: 'currentColor' };
  return [
    {
      id: 'general',
      label: 'General',
      icon: m(SettingsIcon),
      iconClass: 'settings-icon-general',
      content: GeneralTab,
    },
    {
      id: 'site-list',
      label: 'Site List',
      icon: m(ListIcon),
      iconClass: 'settings-icon-list',
      content: SiteListTab,
    },
    {
      id: 'automation',
      label: 'Automation',
      icon: m(WatchIcon, clock),
      iconClass: 'settings-icon-auto',
      content: AutomationTab,
    },
    {
      id: 'hotkeys',
      label: 'Hotkeys',
      icon: m(KeyboardIcon),
      iconClass: 'settings-icon-hotkeys',
      content: HotkeysTab,
    },
    {
      id: 'advanced',
      label: 'Advanced',
      icon: m(AdvancedIcon),
      iconClass: 'settings-icon-advanced',
      content: AdvancedTab,
    },
    {
      id: 'about',
      label: 'About',
      icon: m(HelpIcon),
      iconClass: 'settings-icon-about',
      content: AboutTab,
    },
  ];
}

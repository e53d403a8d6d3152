/*
 * Draws tab buttons and the tabs' content from the same child specs. The id, label and icon are
 * read out of each spec's props for its button, and a copy of the spec, marked active or not, is
 * drawn as the content. The caller holds which tab is active: a click without an `onClick` of its
 * own only reports the id, and the change shows at the next drawing with a new `activeTabId`.
 */
import { getComponentContext, m } from '../tessaline/index.ts';
import type { Child, ComponentSpec, Keyed } from '../tessaline/index.ts';
import { Button } from './button.ts';
import { chooseByArrows } from './key-presses.ts';

export interface TabPanelProps {
  activeTabId: string;
  onTabChange: (id: string) => void;
  /** The buttons stand in a column beside the content. */
  isVertical?: boolean;
}

export interface TabProps {
  id: string;
  label: string;
  icon?: Child;
  iconClass?: string;
  /** Stands in for the change of tabs. */
  onClick?: () => void;
  /** Set by the panel. */
  isActive?: boolean;
}

/** Its children are specs of `TabPanel.Tab`. */
export function TabPanel(props: TabPanelProps, ...children: Child[]): Child {
  const { activeTabId, onTabChange, isVertical } = props;
  // Missing at the first drawing, which therefore counts as a change and brings the active button
  // into view too.
  const previous = getComponentContext()!.prev?.props as TabPanelProps | undefined;
  const hasChanged = previous?.activeTabId !== activeTabId;
  const tabs = (children as ComponentSpec[]).map((spec) => {
    // Each child has to be a spec with props, as a null or a plain text would fail here.
    const tabProps = spec.props as TabProps & Keyed;
    // A copy leaves the caller's spec as it was. If no id matches, no tab is active and no button
    // can be reached with Tab.
    return { ...spec, props: { ...tabProps, isActive: tabProps.id === activeTabId } };
  });
  return m(
    'div',
    { class: ['settings-tab-panel', { 'settings-tab-panel--vertical': isVertical }] },
    m(
      'div',
      {
        'class': 'settings-tab-panel__buttons',
        'role': 'tablist',
        'aria-orientation': isVertical && 'vertical',
        'onkeydown': chooseByArrows,
      },
      ...tabs.map(({ props: { id, label, icon, iconClass, isActive, onClick } }) =>
        m(
          Button,
          {
            'class': [
              'settings-tab-panel__button',
              { 'settings-tab-panel__button--active': isActive },
            ],
            'role': 'tab',
            'tabindex': isActive ? 0 : -1,
            'aria-selected': String(isActive),
            'onclick': onClick ?? (() => onTabChange(id)),
            'onrender': isActive && hasChanged ? bringIntoView : undefined,
          },
          m('span', { class: ['settings-tab-panel__button__icon', iconClass] }, icon),
          label,
        ),
      ),
    ),
    m('div', { class: 'settings-tab-panel__tabs' }, ...tabs),
  );
}

/** On narrow pages the buttons are a strip that scrolls sideways. */
function bringIntoView(button: Element): void {
  // `nearest` keeps the page from moving up or down when the button is already in view.
  button.scrollIntoView({ block: 'nearest', inline: 'center' });
}

/** Holds its children only while it is shown. */
TabPanel.Tab = function Tab({ label, isActive }: TabProps, ...children: Child[]): Child {
  // An inactive tab still draws its wrapper, only without content.
  return m(
    'div',
    {
      'class': ['settings-tab-panel__tab', { 'settings-tab-panel__tab--active': isActive }],
      'role': 'tabpanel',
      'aria-label': label,
    },
    ...(isActive ? children : []),
  );
};

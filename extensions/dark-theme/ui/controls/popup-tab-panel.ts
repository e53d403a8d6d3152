/*
 * Draws a row of tab buttons and below it the panels of all tabs, where a class marks the active
 * one. The caller keeps the choice: a click reports the tab's name to `onSwitchTab`, and the new
 * name has to come back as `activeTab`. Arrow keys do the same, as `chooseByArrows` clicks the
 * neighbouring button.
 */
import { m } from '../tessaline/index.ts';
import type { Child } from '../tessaline/index.ts';
import { Button } from './button.ts';
import { chooseByArrows } from './key-presses.ts';

export interface PopupTabPanelProps {
  /** The contents by the tabs' names, in their order. */
  tabs: Record<string, Child>;
  tabLabels: Record<string, string>;
  /** The first one if not given. */
  activeTab?: string | null;
  onSwitchTab: (name: string) => void;
}

/** Tabs out of sight stay drawn and keep their state. */
export function PopupTabPanel({
  tabs,
  tabLabels,
  activeTab,
  onSwitchTab,
}: PopupTabPanelProps): Child {
  // Gives buttons and panels the same order. Names that look like whole numbers would come first,
  // as in any plain object.
  const names = Object.keys(tabs);
  // Null and undefined both mean the first tab, but a name that isn't in `tabs` leaves none
  // active.
  const isActive = (name: string) => name === (activeTab ?? names[0]);
  return m(
    'div',
    { class: 'tab-panel' },
    m(
      'div',
      { class: 'tab-panel__buttons', role: 'tablist', onkeydown: chooseByArrows },
      ...names.map((name) =>
        m(
          Button,
          {
            'class': ['tab-panel__button', { 'tab-panel__button--active': isActive(name) }],
            'role': 'tab',
            'tabindex': isActive(name) ? 0 : -1,
            'aria-selected': String(isActive(name)),
            'onclick': () => onSwitchTab(name),
          },
          tabLabels[name],
        ),
      ),
    ),
    m(
      'div',
      { class: 'tab-panel__tabs' },
      ...names.map((name) =>
        m(PopupTab, { isActive: isActive(name), label: tabLabels[name] }, tabs[name]),
      ),
    ),
  );
}

interface PopupTabProps {
  isActive: boolean;
  label?: string;
}

function PopupTab({ isActive, label }: PopupTabProps, ...children: Child[]): Child {
  return m(
    'div',
    {
      'class': ['tab-panel__tab', { 'tab-panel__tab--active': isActive }],
      'role': 'tabpanel',
      'aria-label': label,
    },
    ...children,
  );
}

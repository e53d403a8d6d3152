/*
 * Fills a top drawer with two switches, each followed by its description. They are passed to
 * `TopDrawer` as children, which puts the shortcut row for 'addSite' after them. A `SwitchLine`
 * reads its value from `data.settings` and sends the opposite through `actions.changeSettings`, so
 * it holds no state.
 */
import { Button } from '../../controls/button.ts';
import { CheckBox } from '../../controls/check-box.ts';
import type { PageBodyProps } from '../../page-props.ts';
import { getLocalMessage } from '../../services/local-message.ts';
import { m } from '../../tessaline/index.ts';
import type { Child } from '../../tessaline/index.ts';
import { drawDescription, TopDrawer, type TopDrawerProps } from './top-drawer.ts';

export function MoreSiteSettings(props: TopDrawerProps): Child {
  return m(
    TopDrawer,
    {
      ...props,
      class: 'header__more-site-settings',
      title: getLocalMessage('site_toggle'),
      commandName: 'addSite',
      shortcutDescription: getLocalMessage('website_toggle_shortcut'),
    },
    m(SwitchLine, {
      ...props,
      setting: 'enabledByDefault',
      block: 'header__more-settings__enabled-by-default',
      label: getLocalMessage('enabled_by_default'),
    }),
    drawDescription(getLocalMessage('enable_for_all_sites_by_default')),
    m(SwitchLine, {
      ...props,
      setting: 'detectDarkTheme',
      block: 'header__more-settings__detect-dark-theme',
      label: getLocalMessage('detect_dark_theme'),
    }),
    drawDescription(getLocalMessage('detect_website_dark_theme')),
  );
}

interface SwitchLineProps extends PageBodyProps {
  /**
   * Only settings that are on or off fit here, because `SwitchLine` sends the negated value.
   */
  setting: 'enabledByDefault' | 'detectDarkTheme';
  /**
   * The start of the class names: the box gets it with '__checkbox' added, the button with
   * '__button' and, while the setting is on, also with '__button--active'.
   */
  block: string;
  label: string;
}

/** The button beside the box does the same. */
function SwitchLine({ data, actions, setting, block, label }: SwitchLineProps): Child {
  const isOn = data.settings[setting];
  // Negates the value that was drawn and ignores the event, which is why box and button can share
  // it. With `detectDarkTheme` on, either sends `{ detectDarkTheme: false }`.
  const toggle = () => actions.changeSettings({ [setting]: !isOn });
  return m(
    'div',
    { class: 'header__more-settings__line' },
    m(CheckBox, { class: `${block}__checkbox`, label, checked: isOn, onchange: toggle }),
    m(
      Button,
      { class: [`${block}__button`, { [`${block}__button--active`]: isOn }], onclick: toggle },
      label,
    ),
  );
}

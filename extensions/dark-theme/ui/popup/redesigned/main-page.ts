/*
 * Lays out the first page of the popup as three sections: the switches for the extension and the
 * site, the short theme controls, and a row with settings and help. It holds no state and does no
 * navigation; the two handlers come from its parent, which owns the pages. The remaining props
 * pass unchanged to the components that need the popup's data.
 */
import { HELP_URL } from '../../../shared/build-constants.ts';
import { ControlGroup } from '../../controls/control-group.ts';
import { HelpIcon } from '../../controls/icons/help-icon.ts';
import { SettingsIcon } from '../../controls/icons/settings-icon.ts';
import { NavButton } from '../../controls/nav-button.ts';
import { getLocalMessage } from '../../services/local-message.ts';
import { m } from '../../tessaline/index.ts';
import type { Child } from '../../tessaline/index.ts';
import { outsideLink } from '../../services/outside-link.ts';
import type { PopupProps } from '../popup-props.ts';
import { AppSwitch } from './app-switch.ts';
import { SiteToggleGroup } from './site-toggle-group.ts';
import { ThemeGroup } from './theme-group.ts';

/**
 * Both handlers are required, since each belongs to a button that is drawn on every render.
 */
interface MainPageProps extends PopupProps {
  onThemeNavClick: () => void;
  onSettingsNavClick: () => void;
}

/**
 * The handlers are split off first, so that the switches receive just the popup props. ThemeGroup
 * gets its handler added back.
 */
export function MainPage({
  onThemeNavClick,
  onSettingsNavClick,
  ...props
}: MainPageProps): Child[] {
  return [
    m('section', { class: 'm-section' }, m(AppSwitch, props), m(SiteToggleGroup, props)),
    m('section', { class: 'm-section theme-group' }, m(ThemeGroup, { ...props, onThemeNavClick })),
    m(
      'section',
      { class: 'm-section settings-row' },
      m(SettingsNavButton, { onClick: onSettingsNavClick }),
      m(HelpGroup),
    ),
  ];
}

function SettingsNavButton({ onClick }: { onClick: () => void }): Child {
  return m(
    NavButton,
    { onClick },
    m('span', { class: 'settings-button-icon' }, m(SettingsIcon, {})),
    'Settings',
  );
}

function HelpGroup(): Child {
  return m(
    ControlGroup,
    {},
    m(
      ControlGroup.Control,
      {},
      m(
        'a',
        { class: 'm-help-button', ...outsideLink(`${HELP_URL}/v5/`) },
        m(HelpIcon),
        m('span', { class: 'm-help-button__text' }, getLocalMessage('help')),
      ),
    ),
  );
}

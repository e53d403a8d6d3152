/*
 * Draws the popup's top: the logo, the switch for the site and the switch for the whole extension,
 * each with a button that says how things stand and leads to more settings. The site's part is
 * inert while the extension is off. The texts are chosen by two functions from the tab's flags and
 * from the automation.
 */
import { HOMEPAGE_URL } from '../../../shared/build-constants.ts';
import { AutomationMode } from '../../../shared/settings.ts';
import type { UIDataRecord } from '../../../shared/ui-data.ts';
import { Button } from '../../controls/button.ts';
import { SettingsIcon } from '../../controls/icons/settings-icon.ts';
import { Toggle } from '../../controls/toggle.ts';
import type { PageBodyProps } from '../../page-props.ts';
import { getLocalMessage } from '../../services/local-message.ts';
import { m } from '../../tessaline/index.ts';
import type { Child } from '../../tessaline/index.ts';
import { toggleExtension } from '../actions.ts';
import { AutomationIcon } from '../automation-icon.ts';
import { outsideLink } from '../../services/outside-link.ts';
import { isPageEnabled, SiteToggleButton } from '../site-toggle.ts';

interface HeaderProps extends PageBodyProps {
  onMoreSiteSettingsClick: () => void;
  onMoreToggleSettingsClick: () => void;
}

export function Header(props: HeaderProps): Child {
  const { data, onMoreSiteSettingsClick, onMoreToggleSettingsClick } = props;
  const { isProtected, isInjected, isInDarkList } = data.activeTab;
  const { automation } = data.settings;
  return m(
    'header',
    { class: 'header' },
    m('a', { class: 'header__logo', ...outsideLink(HOMEPAGE_URL) }, 'Noctilumen'),
    m(
      'div',
      { class: 'header__control header__site-toggle', inert: !data.isEnabled },
      m(SiteToggleButton, props),
      m(MessageButton, {
        text: getSiteToggleMessage(props),
        isOff: isProtected || !isInjected || isInDarkList,
        onClick: onMoreSiteSettingsClick,
      }),
    ),
    m(
      'div',
      { class: 'header__control header__app-toggle' },
      m(Toggle, {
        label: 'Noctilumen',
        checked: data.isEnabled,
        labelOn: getLocalMessage('on'),
        labelOff: getLocalMessage('off'),
        // This ends the automation too, so the message beside it turns to configure_automation
        // with the next data.
        onChange: (enabled) => toggleExtension(props, enabled),
      }),
      m(MessageButton, {
        text: getAutomationMessage(data),
        isOff: !data.isEnabled,
        onClick: onMoreToggleSettingsClick,
      }),
      m(
        'span',
        {
          class: [
            'header__app-toggle__time',
            { 'header__app-toggle__time--active': automation.enabled },
          ],
        },
        m(AutomationIcon, data.settings),
      ),
    ),
  );
}

interface MessageButtonProps {
  text: string;
  /**
   * Changes the class only; a click still calls onClick.
   */
  isOff: boolean;
  onClick: () => void;
}

/** Says how something stands, and opens the drawer with its settings. */
function MessageButton({ text, isOff, onClick }: MessageButtonProps): Child {
  return m(
    Button,
    {
      class: ['header__more-settings-button', { 'header__more-settings-button--off': isOff }],
      onclick: onClick,
    },
    m(SettingsIcon, {}),
    m('span', null, text),
  );
}

function getSiteToggleMessage(props: PageBodyProps): string {
  const { isProtected, isInjected, isInDarkList, isDarkThemeDetected } = props.data.activeTab;
  // Order matters: a page that can't be reached gets this text even when it is in the dark list as
  // well.
  if (isProtected || !isInjected) return getLocalMessage('page_protected');
  if (isInDarkList) return getLocalMessage('page_in_dark_list');
  // A site that is dark already can be switched on by hand.
  const isLeftDark = isDarkThemeDetected && !isPageEnabled(props);
  // A site found dark and left alone says so; once switched on by hand, it has the usual text
  // again.
  return getLocalMessage(isLeftDark ? 'dark_theme_detected' : 'configure_site_toggle');
}

/** For the time of the dark screen, and for the rest. */
const automationMessages = {
  [AutomationMode.TIME]: ['auto_night_time', 'auto_day_time'],
  [AutomationMode.LOCATION]: ['auto_night_at_location', 'auto_day_at_location'],
  [AutomationMode.SYSTEM]: ['auto_system_is_dark', 'auto_system_is_light'],
} as const;

/**
 * Chooses from the mode's pair of messages. While the automation is off the mode is ignored, even
 * if one is still set.
 */
function getAutomationMessage({ settings, isEnabled, forcedScheme }: UIDataRecord): string {
  const { enabled, mode } = settings.automation;
  if (!enabled) return getLocalMessage('configure_automation');
  // There is no pair for NONE, so an empty mode takes the system's.
  const [dark, light] = automationMessages[mode || AutomationMode.SYSTEM];
  // An automation that chooses the scheme leaves the extension on.
  const isDark = forcedScheme ? forcedScheme === 'dark' : isEnabled;
  // In location mode with forcedScheme "light", the extension is on, yet the text is
  // auto_day_at_location. With no forced scheme, being on means auto_night_at_location.
  return getLocalMessage(isDark ? dark : light);
}

/*
 * Draws the button that switches the current site between the default theme and a custom one. Its
 * state is worked out from the settings at each drawing. A click computes new customThemes, sends
 * them, puts them into the popup's own data and redraws from there.
 */
import { getURLHostOrProtocol } from '../../../shared/page-eligibility.ts';
import { Button } from '../../controls/button.ts';
import type { PageBodyProps } from '../../page-props.ts';
import { getLocalMessage } from '../../services/local-message.ts';
import { getComponentContext, m } from '../../tessaline/index.ts';
import type { Child } from '../../tessaline/index.ts';
import { changeAtOnce } from '../actions.ts';
import { drawHost } from '../host-text.ts';
import { canBeListed, chooseTheme, getThemeChoice, themeChoices } from '../site-themes.ts';

/** Gives the site a theme of its own, or takes it away. */
export function CustomSettingsToggle(props: PageBodyProps): Child {
  const { refresh } = getComponentContext()!;
  const { settings, activeTab } = props.data;
  const { url, isProtected } = activeTab;
  // Such a page can have no entry, so the button is drawn but can't be pressed.
  const isDisabled = isProtected || !canBeListed(url);
  const isCustom = getThemeChoice(settings, url) === themeChoices.CUSTOM;

  function toggle(): void {
    const choice = isCustom ? themeChoices.DEFAULT : themeChoices.CUSTOM;
    const { customThemes } = chooseTheme(settings, url, choice);
    changeAtOnce(props, { customThemes });
    // Writing into the data draws nothing by itself. Without this, a second quick click would
    // still see the old isCustom and make the same choice again instead of reversing it.
    refresh();
  }

  return m(
    Button,
    {
      'class': [
        'custom-settings-toggle',
        {
          'custom-settings-toggle--checked': isCustom,
          'custom-settings-toggle--disabled': isDisabled,
        },
      ],
      'aria-pressed': String(isCustom),
      'disabled': isDisabled,
      'onclick': toggle,
    },
    m('span', null, `${getLocalMessage('only_for')} `, drawHost(getURLHostOrProtocol(url))),
  );
}

/*
 * Draws three check buttons for general settings. Each takes its state and its description from
 * data.settings and sends back a change with its own key alone, so the other settings stay out of
 * it. Nothing is kept here: a box shows its new value once the tab is drawn with changed data.
 */
import { CheckButton } from '../controls/check-button.ts';
import type { PageBodyProps } from '../page-props.ts';
import { m } from '../tessaline/index.ts';
import type { Child } from '../tessaline/index.ts';

export function GeneralTab({ data, actions }: PageBodyProps): Child {
  const { enabledByDefault, detectDarkTheme, changeBrowserTheme } = data.settings;
  return m(
    'div',
    { class: 'settings-tab' },
    m(CheckButton, {
      checked: enabledByDefault,
      label: 'Enable by default',
      description: enabledByDefault
        ? 'Enabled on all websites by default'
        : 'Disabled on all websites by default',
      // Also decides which list the site list tab shows and edits: disabledFor while this is on,
      // enabledFor while it is off.
      onChange: (checked) => actions.changeSettings({ enabledByDefault: checked }),
    }),
    m(CheckButton, {
      checked: detectDarkTheme,
      label: 'Detect dark theme',
      description: detectDarkTheme
        ? "Will not override website's dark theme"
        : "Will override website's dark theme",
      onChange: (checked) => actions.changeSettings({ detectDarkTheme: checked }),
    }),
    m(CheckButton, {
      checked: changeBrowserTheme,
      label: 'Change browser theme',
      description: changeBrowserTheme
        ? 'Custom browser theme is active'
        : 'Default browser theme is active',
      onChange: (checked) => actions.changeSettings({ changeBrowserTheme: checked }),
    }),
  );
}

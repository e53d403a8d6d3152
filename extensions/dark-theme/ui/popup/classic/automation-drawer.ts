/*
 * Draws the drawer for automation, with a line each for hours, location and the system's scheme.
 * Choosing a mode goes through setMode and only sends the change. Typed times and coordinates go
 * through changeTyped, which also writes them into the popup's own data and redraws. The two are
 * separate: typing a value doesn't switch its mode on.
 */
import { AutomationMode } from '../../../shared/settings.ts';
import type { SettingsChange } from '../../../shared/settings.ts';
import { Button } from '../../controls/button.ts';
import { CheckBox } from '../../controls/check-box.ts';
import { CoordinateBox } from '../../controls/coordinate-box.ts';
import { TimeRangePicker } from '../../controls/time-range-picker.ts';
import { getLocalMessage } from '../../services/local-message.ts';
import { getComponentContext, m } from '../../tessaline/index.ts';
import type { Child } from '../../tessaline/index.ts';
import { changeAtOnce } from '../actions.ts';
import { drawDescription, TopDrawer, type TopDrawerProps } from './top-drawer.ts';

export function MoreToggleSettings(props: TopDrawerProps): Child {
  const { data, actions } = props;
  const { automation, location, time } = data.settings;
  const { refresh } = getComponentContext()!;

  /** The modes exclude each other; without one there is no automation. */
  function setMode(mode: AutomationMode): void {
    // Mode and enabled are set together, so that neither contradicts the other. The rest of
    // automation is sent along as it was.
    const enabled = mode !== AutomationMode.NONE;
    actions.changeSettings({ automation: { ...automation, mode, enabled } });
  }

  /** Who fills in one box after another is quicker than the background. */
  function changeTyped(changes: SettingsChange): void {
    changeAtOnce(props, changes);
    // The handlers below hold the location of their own drawing. After latitude 50 is typed, this
    // gives the longitude box a handler that knows it; otherwise a longitude of 20 would be sent
    // with the old latitude and undo the 50.
    refresh();
  }

  // Gives two children, the line and the description under it. The description also labels the
  // check box.
  const drawLine = (mode: AutomationMode, description: string, control: Child) => [
    m(
      'div',
      { class: 'header__more-settings__line' },
      m(CheckBox, {
        label: description,
        checked: automation.mode === mode,
        // Unchecking leads to no mode at all, not back to the one before. Checking another line
        // replaces the mode, so at most one box is checked.
        onchange: ({ currentTarget }) =>
          setMode(currentTarget.checked ? mode : AutomationMode.NONE),
      }),
      control,
    ),
    drawDescription(description),
  ];

  const isSystem = automation.mode === AutomationMode.SYSTEM;
  const systemButton = 'header__more-settings__system-dark-mode__button';
  return m(
    TopDrawer,
    {
      ...props,
      class: 'header__more-toggle-settings',
      title: getLocalMessage('automation'),
      commandName: 'toggle',
      shortcutDescription: getLocalMessage('extension_toggle_shortcut'),
    },
    drawLine(
      AutomationMode.TIME,
      getLocalMessage('set_active_hours'),
      m(TimeRangePicker, {
        startTime: time.activation,
        endTime: time.deactivation,
        // The picker hands over both ends at once, so neither has to be filled in from older data.
        onChange: ([activation, deactivation]) =>
          changeTyped({ time: { activation, deactivation } }),
      }),
    ),
    drawLine(
      AutomationMode.LOCATION,
      getLocalMessage('set_location'),
      m(
        'span',
        { class: 'header__more-settings__location' },
        ...(['latitude', 'longitude'] as const).map((coordinate) =>
          m(CoordinateBox, {
            class: `header__more-settings__location__${coordinate}`,
            coordinate,
            degrees: location[coordinate],
            // The setting is replaced as a whole, so the other coordinate must go along.
            onChange: (degrees) =>
              changeTyped({ location: { ...location, [coordinate]: degrees } }),
          }),
        ),
      ),
    ),
    drawLine(
      AutomationMode.SYSTEM,
      getLocalMessage('system_dark_mode_description'),
      m(
        Button,
        {
          class: [systemButton, { [`${systemButton}--active`]: isSystem }],
          // Does the same as the line's check box: a second press switches the automation off.
          onclick: () => setMode(isSystem ? AutomationMode.NONE : AutomationMode.SYSTEM),
        },
        getLocalMessage('system_dark_mode'),
      ),
    ),
  );
}

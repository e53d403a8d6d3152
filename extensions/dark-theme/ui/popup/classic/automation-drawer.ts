import { AutomationMode } from '../../../shared/settings.ts';
import type { LocationRecord } from '../../../shared/settings.ts';
import { Button } from '../../controls/button.ts';
import { CheckBox } from '../../controls/check-box.ts';
import { TextBox } from '../../controls/text-box.ts';
import { TimeRangePicker } from '../../controls/time-range-picker.ts';
import type { PageBodyProps } from '../../page-props.ts';
import { getLocalMessage } from '../../services/local-message.ts';
import { m } from '../../tessaline/index.ts';
import type { Child } from '../../tessaline/index.ts';
import { formatCoordinate, parseCoordinate } from './coordinates.ts';
import { drawDescription, TopDrawer, type TopDrawerProps } from './top-drawer.ts';

export function MoreToggleSettings(props: TopDrawerProps): Child {
  const { data, actions } = props;
  const { automation, time } = data.settings;

  /** The modes exclude each other; without one there is no automation. */
  function setMode(mode: AutomationMode): void {
    const enabled = mode !== AutomationMode.NONE;
    actions.changeSettings({ automation: { ...automation, mode, enabled } });
  }

  const drawLine = (mode: AutomationMode, description: string, control: Child) => [
    m(
      'div',
      { class: 'header__more-settings__line' },
      m(CheckBox, {
        label: description,
        checked: automation.mode === mode,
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
        onChange: ([activation, deactivation]) =>
          actions.changeSettings({ time: { activation, deactivation } }),
      }),
    ),
    drawLine(
      AutomationMode.LOCATION,
      getLocalMessage('set_location'),
      m(
        'span',
        { class: 'header__more-settings__location' },
        m(CoordinateBox, { ...props, coordinate: 'latitude', max: 90 }),
        m(CoordinateBox, { ...props, coordinate: 'longitude', max: 180 }),
      ),
    ),
    drawLine(
      AutomationMode.SYSTEM,
      getLocalMessage('system_dark_mode_description'),
      m(
        Button,
        {
          class: [systemButton, { [`${systemButton}--active`]: isSystem }],
          onclick: () => setMode(isSystem ? AutomationMode.NONE : AutomationMode.SYSTEM),
        },
        getLocalMessage('system_dark_mode'),
      ),
    ),
  );
}

interface CoordinateBoxProps extends PageBodyProps {
  coordinate: keyof LocationRecord;
  /** Degrees to either side. */
  max: number;
}

function CoordinateBox({ data, actions, coordinate, max }: CoordinateBoxProps): Child {
  const { location } = data.settings;
  const name = getLocalMessage(coordinate);
  return m(TextBox, {
    'class': `header__more-settings__location__${coordinate}`,
    'placeholder': name,
    'aria-label': name,
    'oncreate': (box: HTMLInputElement) => (box.value = formatCoordinate(location[coordinate])),
    'onkeydown': ({ key, currentTarget }: KeyboardEvent & { currentTarget: HTMLElement }) =>
      key === 'Enter' && currentTarget.blur(),
    'onchange': ({ currentTarget: box }: Event & { currentTarget: HTMLInputElement }) => {
      const degrees = parseCoordinate(box.value, max);
      box.value = formatCoordinate(degrees);
      actions.changeSettings({ location: { ...location, [coordinate]: degrees } });
    },
  });
}

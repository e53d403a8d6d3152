/*
 * Draws the tab that sets when the theme switches by itself: by hours, by location or with the
 * system, and what the switching does. Controls show the settings of the background overlaid with
 * changes that were sent but haven't come back. Each change is noted in the store, sent, and drawn
 * at once. When new data arrives the noted changes are dropped, and the background's word counts
 * again.
 */
import type { AutomationMode, AutomationRecord, SettingsChange } from '../../shared/settings.ts';
import type { UIDataRecord } from '../../shared/ui-data.ts';
import { Button } from '../controls/button.ts';
import { CheckBox } from '../controls/check-box.ts';
import { ControlGroup } from '../controls/control-group.ts';
import { CoordinateBox } from '../controls/coordinate-box.ts';
import { DropDown } from '../controls/drop-down.ts';
import { TimeRangePicker } from '../controls/time-range-picker.ts';
import type { PageBodyProps } from '../page-props.ts';
import { getLocalMessage } from '../services/local-message.ts';
import { getComponentContext, m } from '../tessaline/index.ts';
import type { Child } from '../tessaline/index.ts';

interface AutomationTabStore {
  data?: UIDataRecord;
  /** Changes that wait for their return from the background. */
  sent: SettingsChange;
}

export function AutomationTab({ data, actions }: PageBodyProps): Child {
  const context = getComponentContext()!;
  const store = context.getStore<AutomationTabStore>({ sent: {} });
  // A different data object means that the background has answered or something else has changed.
  // On the first draw there is none in the store, so it is filled here as well.
  if (data !== store.data) Object.assign(store, { data, sent: {} });
  // The overlay goes only one level deep: a sent group replaces the whole group. Changes must
  // therefore carry complete groups, or the fields they omit would be missing here.
  const { automation, time, location } = { ...data.settings, ...store.sent };
  const isSystemOn = automation.mode === 'system' && automation.enabled;

  /** Who goes from one control to the next is quicker than the background. */
  function change(changes: SettingsChange): void {
    // Later changes win over earlier ones of the same group. The refresh at the end also gives the
    // controls handlers that know the new values.
    Object.assign(store.sent, changes);
    actions.changeSettings(changes);
    context.refresh();
  }

  // Builds on the overlaid record. If someone picks the hours and then "Scheme" before the
  // background answers, the second change still carries the mode "time" and doesn't undo the
  // first.
  const changeAutomation = (changes: Partial<AutomationRecord>) =>
    change({ automation: { ...automation, ...changes } });
  // There is one mode at a time, so choosing one replaces another. The empty mode stands for none
  // and turns automation off: "time" gives enabled as true, an empty string gives false.
  const setMode = (mode: AutomationMode) => changeAutomation({ mode, enabled: mode !== '' });
  const drawCheckBox = (mode: AutomationMode, checked: boolean, label: string, name?: string) =>
    m(CheckBox, {
      class: name,
      checked,
      label: getLocalMessage(label),
      // Clearing a box leaves no mode at all instead of going back to an earlier one.
      onchange: ({ currentTarget }) => setMode(currentTarget.checked ? mode : ''),
    });

  return m(
    'div',
    { class: 'settings-tab' },
    drawGroup(
      'automation__time-picker-control',
      getLocalMessage('set_active_hours'),
      drawCheckBox('time', automation.mode === 'time', 'set_active_hours'),
      m(TimeRangePicker, {
        startTime: time.activation,
        endTime: time.deactivation,
        // The picker reports both ends together, so the group is complete without a copy of the
        // old one.
        onChange: ([activation, deactivation]) => change({ time: { activation, deactivation } }),
      }),
    ),
    drawGroup(
      'automation__location-control',
      getLocalMessage('set_location'),
      drawCheckBox('location', automation.mode === 'location', 'set_location'),
      ...(['latitude', 'longitude'] as const).map((coordinate) =>
        m(CoordinateBox, {
          class: `automation__location-control__${coordinate}`,
          coordinate,
          degrees: location[coordinate],
          // The other coordinate is copied along. With latitude 50 and longitude 10, a new
          // latitude of 40 sends 40 and 10.
          onChange: (degrees) => change({ location: { ...location, [coordinate]: degrees } }),
        }),
      ),
    ),
    drawGroup(
      'automation__system-control',
      getLocalMessage('system_dark_mode_description'),
      drawCheckBox(
        'system',
        isSystemOn,
        'system_dark_mode',
        'automation__system-control__checkbox',
      ),
      m(
        Button,
        {
          class: [
            'automation__system-control__button',
            { 'automation__system-control__button--active': isSystemOn },
          ],
          // Does the same as the check box above it: a second press turns the mode off.
          onclick: () => setMode(isSystemOn ? '' : 'system'),
        },
        getLocalMessage('system_dark_mode'),
      ),
    ),
    drawGroup(
      'automation__behavior',
      'Automation behavior',
      m(DropDown<AutomationRecord['behavior']>, {
        options: [
          { id: 'OnOff', content: 'Toggle on/off' },
          { id: 'Scheme', content: 'Toggle dark/light' },
        ],
        selected: automation.behavior,
        // Changes only what the switching does; the mode and whether it is on are kept.
        onChange: (behavior) => changeAutomation({ behavior }),
        label: 'Automation behavior',
      }),
    ),
  );
}

function drawGroup(controlClass: string, description: string, ...controls: Child[]): Child {
  return m(
    ControlGroup,
    {},
    m(ControlGroup.Control, { class: controlClass }, ...controls),
    m(ControlGroup.Description, {}, description),
  );
}

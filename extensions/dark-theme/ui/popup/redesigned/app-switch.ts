/*
 * Draws the popup's main switch with three positions: on, automatic and off. The shown position is
 * derived from the settings at each render, so the component keeps no state of its own. A press
 * goes through onChange, which hands on and off to toggleExtension and turns automation on itself.
 * The status line below words the same settings.
 */
import { AutomationMode } from '../../../shared/settings.ts';
import type { SettingsRecord } from '../../../shared/settings.ts';
import { ControlGroup } from '../../controls/control-group.ts';
import { MultiSwitch } from '../../controls/multi-switch.ts';
import type { PageBodyProps } from '../../page-props.ts';
import { getLocalMessage } from '../../services/local-message.ts';
import { m } from '../../tessaline/index.ts';
import type { Child } from '../../tessaline/index.ts';
import { toggleExtension } from '../actions.ts';
import { AutomationIcon } from '../automation-icon.ts';

export function AppSwitch(props: PageBodyProps): Child {
  const { data, actions } = props;
  const { enabled, automation } = data.settings;
  const on = getLocalMessage('on');
  const auto = 'Auto';
  const off = getLocalMessage('off');
  // Seen only while automation is off; otherwise the switch stands at Auto, whatever `enabled`
  // says.
  const manual = enabled ? on : off;

  // The switch reports the label that was pressed, so choices are told apart by their text, and
  // the three labels must differ in every language.
  function onChange(choice: string): void {
    if (choice !== auto) return toggleExtension(props, choice === on);
    const mode = AutomationMode.SYSTEM;
    // The spread keeps the other automation fields, which a bare object would drop. Someone who
    // had automation by time and presses Auto ends up with the system mode.
    actions.changeSettings({ automation: { ...automation, mode, enabled: true } });
  }

  return m(
    ControlGroup,
    { class: 'app-switch' },
    m(
      ControlGroup.Control,
      {},
      m(
        MultiSwitch,
        {
          class: 'app-switch__control',
          label: 'Noctilumen',
          options: [on, auto, off],
          value: automation.enabled ? auto : manual,
          onChange,
        },
        m(
          'span',
          { class: ['app-switch__time', { 'app-switch__time--active': automation.enabled }] },
          m(AutomationIcon, data.settings),
        ),
      ),
    ),
    m(
      ControlGroup.Description,
      {},
      m(
        'span',
        {
          class: `app-switch__description app-switch__description--${data.isEnabled ? 'on' : 'off'}`,
          role: 'status',
        },
        getDescription(data.settings),
      ),
    ),
  );
}

/**
 * While automation is off, only `enabled` decides. While it is on, `enabled` plays no part, and a
 * mode other than time or location gets the system wording.
 */
function getDescription({ enabled, automation }: SettingsRecord): string {
  if (!automation.enabled) return enabled ? 'Extension is enabled' : 'Extension is disabled';
  if (automation.mode === AutomationMode.TIME) return 'Switches according to specified time';
  if (automation.mode === AutomationMode.LOCATION) return 'Switched according to location';
  return 'Switches according to system dark mode';
}

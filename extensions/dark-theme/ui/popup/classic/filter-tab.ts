/*
 * Draws the controls for the theme: dark or light mode, four steppers, the switch for a theme of
 * the site's own, and the content passed in by the caller. The controls read one theme and write
 * through its change function, both from getCurrentCustomTheme. Each change names a single field.
 */
import { Button } from '../../controls/button.ts';
import { Toggle } from '../../controls/toggle.ts';
import { UpDown } from '../../controls/up-down.ts';
import type { PageBodyProps } from '../../page-props.ts';
import { getCurrentCustomTheme } from '../../services/current-theme-preset.ts';
import { getLocalMessage } from '../../services/local-message.ts';
import { m } from '../../tessaline/index.ts';
import type { Child } from '../../tessaline/index.ts';
import { MoonIcon, SunIcon } from '../sun-moon-icons.ts';
import { CustomSettingsToggle } from './custom-settings-toggle.ts';

/**
 * Each field serves three times: as the key of the message, as the theme's property to show, and
 * as the property to change. A new entry needs all three.
 */
const steppers = [
  { field: 'brightness', min: 50, max: 150, default: 100 },
  { field: 'contrast', min: 50, max: 150, default: 100 },
  { field: 'sepia', min: 0, max: 100, default: 0 },
  { field: 'grayscale', min: 0, max: 100, default: 0 },
] as const;

export function FilterSettings(props: PageBodyProps, ...children: Child[]): Child {
  const { theme, change } = getCurrentCustomTheme(props);
  return m(
    'section',
    { class: 'filter-settings' },
    m(ModeToggle, { mode: theme.mode, onChange: (mode) => change({ mode }) }),
    ...steppers.map(({ field, ...range }) =>
      m(UpDown, {
        ...range,
        step: 5,
        name: getLocalMessage(field),
        value: theme[field],
        // Only this field goes out, so a step of sepia from 0 to 5 sends { sepia: 5 } and leaves
        // the others to change.
        onChange: (value) => change({ [field]: value }),
      }),
    ),
    m(CustomSettingsToggle, props),
    m('div', { class: 'filter-settings__content' }, ...children),
  );
}

interface ModeToggleProps {
  mode: 0 | 1;
  onChange: (mode: 0 | 1) => void;
}

function ModeToggle({ mode, onChange }: ModeToggleProps): Child {
  // Pressing the button of the present mode sends that mode again; nothing here compares them.
  const drawButton = (buttonMode: 0 | 1, label: string, icon: Child) =>
    m(
      Button,
      {
        'class': ['mode-toggle__button', { 'mode-toggle__button--active': mode === buttonMode }],
        'aria-label': label,
        'onclick': () => onChange(buttonMode),
      },
      icon,
    );
  const dark = getLocalMessage('dark');
  const light = getLocalMessage('light');
  return m(
    'div',
    { class: 'mode-toggle' },
    m(
      'div',
      { class: 'mode-toggle__line' },
      drawButton(1, dark, m(MoonIcon, {})),
      m(Toggle, {
        label: getLocalMessage('mode'),
        checked: mode === 1,
        labelOn: dark,
        labelOff: light,
        // Mode 1 is dark and 0 is light, so the toggle is on for dark, next to the moon.
        onChange: (isDark) => onChange(isDark ? 1 : 0),
      }),
      drawButton(0, light, m(SunIcon, {})),
    ),
    m('label', { class: 'mode-toggle__label' }, getLocalMessage('mode')),
  );
}

/*
 * Draws the short theme section of the main page: the preset picker, four common fields and a
 * button to the full theme page. The theme is looked up anew at each render, so the fields follow
 * the picker's choice.
 */
import { Button } from '../../controls/button.ts';
import { getCurrentThemePreset } from '../../services/current-theme-preset.ts';
import { m } from '../../tessaline/index.ts';
import type { Child } from '../../tessaline/index.ts';
import type { PopupProps } from '../popup-props.ts';
import { PresetPicker } from './preset-picker.ts';
import { Brightness, Contrast, drawFields, Mode, Scheme } from './theme-fields.ts';

interface ThemeGroupProps extends PopupProps {
  onThemeNavClick: () => void;
}

/**
 * The navigation handler is taken out of the props, as only the button needs it; the picker and
 * the lookup get the rest.
 */
export function ThemeGroup({ onThemeNavClick, ...props }: ThemeGroupProps): Child[] {
  const editedTheme = getCurrentThemePreset(props);
  return [
    m('div', { class: 'theme-group__presets-wrapper' }, m(PresetPicker, props)),
    m(
      'div',
      { class: 'theme-group__controls-wrapper' },
      m(
        'section',
        { class: 'm-section m-theme-controls' },
        drawFields([Brightness, Contrast, Scheme, Mode], editedTheme),
      ),
      m(Button, { class: 'theme-group__more-button', onclick: onThemeNavClick }, 'See all options'),
    ),
    m('label', { class: 'theme-group__description' }, 'Configure theme'),
  ];
}

/*
 * Draws the colour settings of a theme: background and text, scrollbar and selection, and a list
 * of ready-made schemes. The theme's mode picks a row of schemeFields, and that row tells the
 * pickers and the scheme list which theme fields to read and write. Each edit leaves through
 * `change`, so nothing is stored here. Choosing a colour by hand also moves the scheme name back
 * to 'Default'.
 */
import { DEFAULT_COLORS, DEFAULT_THEME } from '../../../shared/settings.ts';
import type { ThemeChange } from '../../../shared/settings.ts';
import type { ColorSchemesRecord } from '../../../shared/ui-data.ts';
import { ColorDropDown } from '../../controls/color-drop-down.ts';
import { ColorPicker } from '../../controls/color-picker.ts';
import { DropDown } from '../../controls/drop-down.ts';
import type { ThemeChoice } from '../../services/current-theme-preset.ts';
import { m } from '../../tessaline/index.ts';
import type { Child } from '../../tessaline/index.ts';
import { ThemeControl } from './theme-fields.ts';

/** Where the theme keeps the colours of its two modes. */
const schemeFields = {
  dark: {
    name: 'darkColorScheme',
    background: 'darkSchemeBackgroundColor',
    text: 'darkSchemeTextColor',
    defaults: DEFAULT_COLORS.darkScheme,
  },
  light: {
    name: 'lightColorScheme',
    background: 'lightSchemeBackgroundColor',
    text: 'lightSchemeTextColor',
    defaults: DEFAULT_COLORS.lightScheme,
  },
} as const;

interface ColorsGroupProps extends ThemeChoice {
  colorSchemes: ColorSchemesRecord;
}

export function ColorsGroup({ theme, change, colorSchemes }: ColorsGroupProps): Child[] {
  // Mode 1 is dark and everything else counts as light. The same key picks both the field names
  // and the list of schemes, so the two must share it.
  const mode = theme.mode === 1 ? 'dark' : 'light';
  const fields = schemeFields[mode];
  const schemes = colorSchemes[mode];

  // In dark mode, picking #112233 for the background sets darkSchemeBackgroundColor to #112233,
  // darkColorScheme to 'Default' and the four filter values to neutral. The light mode's fields
  // stay as they were.
  function drawColorPicker(label: string, role: 'background' | 'text'): Child {
    const field = fields[role];
    const defaultColor = fields.defaults[role];
    // The theme may hold 'auto' instead of a colour; the picker is then given the mode's default
    // colour to show.
    const color = theme[field];
    return m(
      ThemeControl,
      { label },
      m(ColorPicker, {
        label,
        color: color === 'auto' ? defaultColor : color,
        // The filter would change a colour that was chosen by hand.
        onChange: (newColor) =>
          change({ [field]: newColor, [fields.name]: 'Default', ...neutralFilter }),
        canReset: color !== defaultColor,
        // Resetting restores the theme's own default for this one field and leaves the filter
        // values alone, unlike a choice by hand.
        onReset: () => change({ [field]: DEFAULT_THEME[field], [fields.name]: 'Default' }),
      }),
    );
  }

  // The name has to be a key of `schemes`. The list below is built from those keys, so its choices
  // satisfy this.
  function chooseScheme(name: string): void {
    const { backgroundColor, textColor } = schemes[name]!;
    change({ [fields.name]: name });
    change({ [fields.background]: backgroundColor });
    change({ [fields.text]: textColor });
  }

  // Scrollbar and selection have one field each for both modes, so they bypass schemeFields and
  // leave the scheme name untouched.
  const drawColorDropDown = (
    label: string,
    field: 'scrollbarColor' | 'selectionColor',
    colorSuggestion: string,
  ) =>
    m(
      ThemeControl,
      { label },
      m(ColorDropDown, {
        label,
        value: theme[field],
        colorSuggestion,
        hasDefaultOption: true,
        hasAutoOption: true,
        onChange: (value) => change({ [field]: value }),
        onReset: () => change({ [field]: DEFAULT_THEME[field] }),
      }),
    );

  return [
    drawColorPicker('Background', 'background'),
    drawColorPicker('Text', 'text'),
    drawColorDropDown('Scrollbar', 'scrollbarColor', '#959799'),
    drawColorDropDown('Selection', 'selectionColor', '#005ccc'),
    m(
      ThemeControl,
      { label: 'Color Scheme' },
      m(DropDown<string>, {
        label: 'Color Scheme',
        options: Object.keys(schemes)
          .sort((a, b) => a.localeCompare(b))
          .map((name) => ({ id: name, content: name })),
        selected: theme[fields.name],
        onChange: chooseScheme,
      }),
    ),
  ];
}

/**
 * Stands below its use, which works because it is read only when a colour is picked, long after
 * the module has been evaluated.
 */
const neutralFilter: ThemeChange = { brightness: 100, contrast: 100, sepia: 0, grayscale: 0 };

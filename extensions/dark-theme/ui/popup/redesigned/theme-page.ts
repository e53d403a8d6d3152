/*
 * Draws the full theme page: the preset picker on top, a panel with three groups of options, and a
 * button that restores the defaults. The theme to edit is looked up once per render and handed to
 * every group, so all of them change the same one. Which group is open is the panel's own affair.
 */
import { DEFAULT_THEME } from '../../../shared/settings.ts';
import { ControlGroup } from '../../controls/control-group.ts';
import { ResetButton } from '../../controls/reset-button.ts';
import type { PageBodyProps } from '../../page-props.ts';
import { getCurrentThemePreset } from '../../services/current-theme-preset.ts';
import { m } from '../../tessaline/index.ts';
import type { Child } from '../../tessaline/index.ts';
import type { PopupProps } from '../popup-props.ts';
import { CollapsiblePanel } from './collapsible-panel.ts';
import { ColorsGroup } from './colors-group.ts';
import { FontGroup } from './font-group.ts';
import { PresetPicker } from './preset-picker.ts';
import {
  Brightness,
  Contrast,
  drawFields,
  Grayscale,
  Mode,
  Scheme,
  Sepia,
} from './theme-fields.ts';

/**
 * The order here is the order on the page. Unlike the short list of the main page, it includes
 * sepia and grayscale.
 */
const mainFields = [Brightness, Contrast, Sepia, Grayscale, Scheme, Mode];

/**
 * The panel opens its first group to begin with, so moving 'main' down would change what is seen
 * first. The panel also remembers the open group by its id, so the ids must be distinct.
 */
export function ThemePage(props: PopupProps): Child {
  const choice = getCurrentThemePreset(props);
  const colorSchemes = props.data.colorScheme;
  return m(
    'section',
    { class: 'm-section theme-page' },
    m(PresetPicker, props),
    m(CollapsiblePanel, {
      groups: [
        {
          id: 'main',
          label: 'Brightness, contrast, mode',
          content: drawFields(mainFields, choice),
        },
        { id: 'colors', label: 'Colors', content: m(ColorsGroup, { ...choice, colorSchemes }) },
        { id: 'font', label: 'Font & more', content: m(FontGroup, { ...props, choice }) },
      ],
    }),
    m(ResetButtonGroup, props),
  );
}

/**
 * Hands over the complete default theme, not just the fields of the open group, so colours and
 * font options are reset along with the sliders.
 */
function ResetButtonGroup({ actions }: PageBodyProps): Child {
  return m(
    ControlGroup,
    { class: 'reset-group' },
    m(
      ControlGroup.Control,
      {},
      m(ResetButton, { onClick: () => actions.setTheme(DEFAULT_THEME) }, 'Reset to defaults'),
    ),
    m(ControlGroup.Description, {}, 'Restore current theme values to defaults'),
  );
}

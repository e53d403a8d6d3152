/*
 * Draws the group of font and remaining options on the theme page. The theme being edited arrives
 * as `choice` and goes on to the fields, while the other popup props serve the font list and the
 * check for the export button. That button appears only for the dynamic engine on a page the
 * extension is working on.
 */
import { ThemeEngine } from '../../../shared/settings.ts';
import { Select } from '../../controls/select.ts';
import type { ThemeChoice } from '../../services/current-theme-preset.ts';
import { m, withState } from '../../tessaline/index.ts';
import type { Child } from '../../tessaline/index.ts';
import { drawFontOptions } from '../fonts.ts';
import type { PopupProps } from '../popup-props.ts';
import { isPageEnabled } from '../site-toggle.ts';
import { ExportTheme } from './export-theme.ts';
import {
  drawFields,
  ImmediateModify,
  StyleSystemControls,
  TextStroke,
  ThemeControl,
  UseFont,
} from './theme-fields.ts';

/**
 * Wrapped once for the whole module: wrapping inside FontPicker would make a different component
 * on each render.
 */
const FontSelect = withState(Select);

interface FontGroupProps extends PopupProps {
  choice: ThemeChoice;
}

export function FontGroup({ choice, ...props }: FontGroupProps): Child[] {
  const isExportable = choice.theme.engine === ThemeEngine.dynamicTheme && hasThemedPage(props);
  return [
    m(UseFont, choice),
    m(FontPicker, { ...choice, fonts: props.fonts }),
    drawFields([TextStroke, StyleSystemControls, ImmediateModify], choice),
    isExportable ? m(ExportTheme, props) : null,
  ];
}

/**
 * While the font option is off, the picker stays visible with its value, but `inert` on the
 * wrapper keeps pointer and keyboard out.
 */
function FontPicker({ theme, change, fonts }: ThemeChoice & { fonts: string[] }): Child {
  const label = 'Font name';
  return m(
    ThemeControl,
    { label },
    m(
      'span',
      { inert: !theme.useFont },
      m(FontSelect, {
        class: ['font-picker', { 'font-picker--disabled': !theme.useFont }],
        label,
        value: theme.fontFamily,
        options: drawFontOptions(fonts),
        onChange: (fontFamily) => change({ fontFamily }),
      }),
    ),
  );
}

/**
 * All of these must hold, as the style sheet is asked of the page itself: a tab without an id or
 * without the injected script has nothing to answer with.
 */
function hasThemedPage(props: PopupProps): boolean {
  const { id, isInDarkList, isProtected, isInjected } = props.data.activeTab;
  return id !== null && !isInDarkList && !isProtected && isInjected && isPageEnabled(props);
}

/*
 * Turns a theme into colours for the browser's own window. A table gives each part a starting
 * colour and a role; the role picks the function that adapts the colour to the theme, and the
 * results go to the browser as one set.
 */
import { parseColorWithCache } from '../shared/colors/parse.ts';
import {
  modifyBackgroundColor,
  modifyBorderColor,
  modifyForegroundColor,
} from '../shared/colors/modify.ts';
import type { ThemeRecord } from '../shared/settings.ts';

/**
 * The table's type takes its roles from these keys, so a new role needs its function here first.
 */
const modifiers = {
  background: modifyBackgroundColor,
  text: modifyForegroundColor,
  border: modifyBorderColor,
};

/** The parts of the browser's window, by the theme service's names, and the colours they start from. */
const windowColors: Record<string, { role: keyof typeof modifiers; color: string }> = {
  accentcolor: { role: 'background', color: '#111111' },
  frame: { role: 'background', color: '#111111' },
  ntp_background: { role: 'background', color: 'white' },
  ntp_text: { role: 'text', color: 'black' },
  popup: { role: 'background', color: '#cccccc' },
  popup_text: { role: 'text', color: 'black' },
  sidebar: { role: 'background', color: '#cccccc' },
  sidebar_border: { role: 'border', color: '#333' },
  sidebar_text: { role: 'text', color: 'black' },
  tab_background_text: { role: 'text', color: 'white' },
  tab_loading: { role: 'background', color: '#23aeff' },
  textcolor: { role: 'text', color: 'white' },
  toolbar: { role: 'background', color: '#707070' },
  toolbar_field: { role: 'background', color: 'lightgray' },
  toolbar_field_text: { role: 'text', color: 'black' },
};

/** Colours every browser window the way pages are coloured. Does nothing on Android. */
export function setWindowTheme(theme: ThemeRecord): void {
  // Where the browser lacks the theme interface or this method, the optional calls end quietly
  // instead of throwing.
  browser.theme?.update?.({ colors: getWindowColors(theme) });
}

export function resetWindowTheme(): void {
  browser.theme?.reset?.();
}

function getWindowColors(theme: ThemeRecord): Record<string, string> {
  // The parsed colour is taken as present without a check, so the table may only hold colours that
  // the parser can read.
  return Object.fromEntries(
    Object.entries(windowColors).map(([part, { role, color }]) => [
      part,
      modifiers[role](parseColorWithCache(color)!, theme, false),
    ]),
  );
}

/*
 * Draws the popup's tab of further settings as a column of sections, from font and engine down to
 * the button that opens all settings. Font and engine edits go through the `change` that
 * `getCurrentCustomTheme` returns together with the theme on show, so what is read and what is
 * written belong to the same choice. The browser theme goes through `actions.changeSettings`
 * instead. Nothing is kept here between renders except what the wrapped font list holds.
 */
import { ThemeEngine } from '../../../shared/settings.ts';
import type { ThemeChange, ThemeRecord } from '../../../shared/settings.ts';
import { Button } from '../../controls/button.ts';
import { CheckBox } from '../../controls/check-box.ts';
import { SettingsIcon } from '../../controls/icons/settings-icon.ts';
import { pressByKey } from '../../controls/key-presses.ts';
import { MultiSwitch } from '../../controls/multi-switch.ts';
import { Select } from '../../controls/select.ts';
import { Toggle } from '../../controls/toggle.ts';
import { UpDown } from '../../controls/up-down.ts';
import { getCurrentCustomTheme } from '../../services/current-theme-preset.ts';
import type { ThemeChoice } from '../../services/current-theme-preset.ts';
import { getLocalMessage } from '../../services/local-message.ts';
import { m, withState } from '../../tessaline/index.ts';
import type { Child } from '../../tessaline/index.ts';
import { openCSSEditor, openSettings } from '../actions.ts';
import { engineNames } from '../engine-names.ts';
import { drawFontOptions } from '../fonts.ts';
import type { PopupProps } from '../popup-props.ts';
import { CustomSettingsToggle } from './custom-settings-toggle.ts';

/**
 * Wrapped once for the whole module, so that each render hands the same component to `m`. Wrapping
 * inside `FontSettings` would make a new function every time.
 */
const FontSelect = withState(Select);

export function MoreSettings(props: PopupProps): Child {
  const { data, actions, fonts } = props;
  const { isProtected, isInDarkList } = data.activeTab;
  const choice = getCurrentCustomTheme(props);
  const { theme, change } = choice;
  // The first reason that applies wins: a protected page that is also in the dark list shows only
  // 'page_protected'. When neither applies the value is falsy, which leaves out the warning class
  // and lets the plain description through.
  const warning =
    (isProtected && getLocalMessage('page_protected')) ||
    (isInDarkList && getLocalMessage('page_in_dark_list'));
  const sections = [
    [m(FontSettings, { config: theme, fonts, onChange: change })],
    [m(EngineSwitch, choice)],
    [
      m(CustomSettingsToggle, props),
      m(
        'label',
        {
          class: ['more-settings__description', { 'more-settings__description--warning': warning }],
        },
        warning ? warning.replaceAll('\n', ' ') : getLocalMessage('only_for_description'),
      ),
    ],
    [
      m(Toggle, {
        label: getLocalMessage('change_browser_theme'),
        checked: data.settings.changeBrowserTheme,
        labelOn: getLocalMessage('custom_browser_theme_on'),
        labelOff: getLocalMessage('custom_browser_theme_off'),
        onChange: (changeBrowserTheme) => actions.changeSettings({ changeBrowserTheme }),
      }),
      m('label', { class: 'more-settings__description' }, getLocalMessage('change_browser_theme')),
    ],
    [
      m(
        Button,
        { class: 'more-settings__settings-button', onclick: () => void openSettings() },
        m(SettingsIcon, {}),
        getLocalMessage('all_settings'),
      ),
    ],
  ];
  // Each inner array becomes the children of one section. A control added to an existing array
  // shares that section, one in an array of its own gets a new one.
  return m(
    'section',
    { class: 'more-settings' },
    ...sections.map((content) => m('div', { class: 'more-settings__section' }, ...content)),
  );
}

interface FontSettingsProps {
  config: ThemeRecord;
  fonts: string[];
  /**
   * Takes only the fields that change: one from the box or the stroke, two from the font list.
   */
  onChange: (changes: ThemeChange) => void;
}

function FontSettings({ config, fonts, onChange }: FontSettingsProps): Child {
  const label = getLocalMessage('select_font');
  return m(
    'section',
    { class: 'font-settings' },
    m(
      'div',
      { class: 'font-settings__line' },
      m(CheckBox, {
        label,
        checked: config.useFont,
        // Sends `useFont` alone. The family is no part of this change, so unticking the box does
        // not ask for another font.
        onchange: ({ currentTarget }) => onChange({ useFont: currentTarget.checked }),
      }),
      m(FontSelect, {
        label,
        value: config.fontFamily,
        options: drawFontOptions(fonts),
        // Who chooses a font wants to see it.
        onChange: (fontFamily) => onChange({ fontFamily, useFont: true }),
      }),
    ),
    m('label', { class: 'font-settings__description' }, label),
    m(UpDown, {
      name: getLocalMessage('text_stroke'),
      value: config.textStroke,
      min: 0,
      max: 1,
      step: 0.1,
      default: 0,
      onChange: (textStroke) => onChange({ textStroke }),
    }),
  );
}

/**
 * The switch deals in translated names and the theme in ids, so `engineNames` is searched both
 * ways. Choosing the text of 'engine_static' sends `{ engine: ThemeEngine.staticTheme }`. For both
 * `!` to hold, every engine that a theme can have needs an entry there. No two entries may share a
 * translated name either, as `find` would take the first of them.
 */
function EngineSwitch({ sites, theme, change }: ThemeChoice): Child {
  const { engine } = theme;
  const label = getLocalMessage('theme_generation_mode');
  // Decides only a class of the edit button. Its handlers are attached whichever engine is chosen.
  const isStatic = engine === ThemeEngine.staticTheme;
  return m(
    'div',
    { class: 'engine-switch' },
    m(MultiSwitch, {
      label,
      options: engineNames.map(([, name]) => name),
      value: engineNames.find(([id]) => id === engine)![1],
      onChange: (chosen) => change({ engine: engineNames.find(([, name]) => name === chosen)![0] }),
    }),
    m(
      'span',
      {
        'class': [
          'engine-switch__css-edit-button',
          { 'engine-switch__css-edit-button_active': isStatic },
        ],
        'role': 'button',
        'tabindex': 0,
        'aria-label': 'CSS Editor',
        'onclick': () => void openCSSEditor(sites),
        'onkeydown': pressByKey,
      },
      '✎',
    ),
    m('label', { class: 'engine-switch__description' }, label),
  );
}

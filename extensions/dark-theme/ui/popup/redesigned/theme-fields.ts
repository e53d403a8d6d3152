/*
 * Supplies the labelled sliders and lists that edit a theme, for use wherever the popup needs
 * them. Most are made by small factories that bind a theme field to a label and a control; the
 * result takes the theme and its `change` function. A field reads its value from that theme and
 * reports just the altered key, so it holds no state. Through drawFields a caller picks which
 * fields appear and in what order.
 */
import { ThemeEngine } from '../../../shared/settings.ts';
import type { ThemeRecord } from '../../../shared/settings.ts';
import { DropDown } from '../../controls/drop-down.ts';
import type { DropDownOption } from '../../controls/drop-down.ts';
import { pressByKey } from '../../controls/key-presses.ts';
import { Slider } from '../../controls/slider.ts';
import type { SliderProps } from '../../controls/slider.ts';
import type { ThemeChoice } from '../../services/current-theme-preset.ts';
import { getLocalMessage } from '../../services/local-message.ts';
import { m } from '../../tessaline/index.ts';
import type { Child, Component } from '../../tessaline/index.ts';
import { openCSSEditor } from '../actions.ts';
import { engineNames } from '../engine-names.ts';

/** Shows one value of the theme in force, and changes it there. */
export type ThemeField = Component<ThemeChoice>;

/**
 * Every field gets the same choice, so all of them edit one theme.
 */
export function drawFields(fields: ThemeField[], choice: ThemeChoice): Child[] {
  return fields.map((field) => m(field, choice));
}

export function ThemeControl({ label }: { label: string }, control?: Child): Child {
  return m(
    'span',
    { class: 'theme-control' },
    m('label', { class: 'theme-control__label' }, label),
    control,
  );
}

/**
 * Has to stand above the fields that use it: they are built while the module loads, when a later
 * constant could not be read yet.
 */
const yesOrNo = [
  { id: true, content: 'Yes' },
  { id: false, content: 'No' },
];

/**
 * Built once for the module, so each field stays the same component between renders. The labels
 * are fetched at that moment too, which means messages must be available on import.
 */
export const Brightness = createPercentSlider('brightness', 50, 150);
export const Contrast = createPercentSlider('contrast', 50, 150);
export const Sepia = createPercentSlider('sepia', 0, 100);
export const Grayscale = createPercentSlider('grayscale', 0, 100);
export const Scheme = createDropDown('mode', 'Scheme', [
  { id: 1, content: getLocalMessage('dark') },
  { id: 0, content: getLocalMessage('light') },
]);
export const UseFont = createDropDown('useFont', 'Change font', yesOrNo);
/**
 * Runs from 0 to 1 in tenths and shows the bare number, so 0.3 appears as 0.3 without a unit.
 */
export const TextStroke = createSlider('textStroke', 'Text stroke', {
  min: 0,
  max: 1,
  step: 0.1,
  formatValue: String,
});
export const StyleSystemControls = createDropDown(
  'styleSystemControls',
  'Style system controls',
  yesOrNo,
);
export const ImmediateModify = createDropDown('immediateModify', 'Immediate modify', yesOrNo);

/**
 * Written out by hand, as it puts a second control beside the list. The editor button stays in the
 * document and is merely hidden by a class unless the static engine is chosen.
 */
export function Mode({ sites, theme, change }: ThemeChoice): Child {
  const isStatic = theme.engine === ThemeEngine.staticTheme;
  return m(
    ThemeControl,
    { label: 'Mode' },
    m(
      'span',
      { class: 'mode-control-container' },
      m(DropDown<ThemeEngine>, {
        label: 'Mode',
        options: engineNames.map(([id, content]) => ({ id, content })),
        selected: theme.engine,
        onChange: (engine) => change({ engine }),
      }),
      m('span', {
        'class': ['static-edit-button', 'glyph', { 'static-edit-button--hidden': !isStatic }],
        'role': 'button',
        'tabindex': 0,
        'aria-label': 'CSS Editor',
        'onclick': () => void openCSSEditor(sites),
        'onkeydown': pressByKey,
      }),
    ),
  );
}

/**
 * The field's name doubles as the key of its translated label, so a new name needs a message as
 * well. A value of 50 is shown as 50%.
 */
function createPercentSlider(
  name: 'brightness' | 'contrast' | 'sepia' | 'grayscale',
  min: number,
  max: number,
): ThemeField {
  const formatValue = (value: number) => `${value}%`;
  return createSlider(name, getLocalMessage(name), { min, max, step: 1, formatValue });
}

function createSlider(
  name: 'brightness' | 'contrast' | 'sepia' | 'grayscale' | 'textStroke',
  label: string,
  range: Pick<SliderProps, 'min' | 'max' | 'step' | 'formatValue'>,
): ThemeField {
  return ({ theme, change }) =>
    m(
      ThemeControl,
      { label },
      m(Slider, {
        ...range,
        label,
        value: theme[name],
        // The computed key makes a change of one field: moving Brightness to 120 sends {
        // brightness: 120 }.
        onChange: (value) => change({ [name]: value }),
      }),
    );
}

/**
 * The type parameter ties the option ids to the field's own type, so a yes-or-no list cannot be
 * given to `mode`, for instance.
 */
function createDropDown<
  Name extends 'mode' | 'useFont' | 'styleSystemControls' | 'immediateModify',
>(name: Name, label: string, options: DropDownOption<ThemeRecord[Name]>[]): ThemeField {
  return ({ theme, change }) =>
    m(
      ThemeControl,
      { label },
      m(DropDown<ThemeRecord[Name]>, {
        label,
        options,
        selected: theme[name],
        onChange: (value) => change({ [name]: value }),
      }),
    );
}

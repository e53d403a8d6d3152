// A page with every control, which takes what they report as a page of the extension would.
import { Button } from '../../../extensions/dark-theme/ui/controls/button.ts';
import { CheckBox } from '../../../extensions/dark-theme/ui/controls/check-box.ts';
import { CheckButton } from '../../../extensions/dark-theme/ui/controls/check-button.ts';
import { ColorDropDown } from '../../../extensions/dark-theme/ui/controls/color-drop-down.ts';
import { ColorPicker } from '../../../extensions/dark-theme/ui/controls/color-picker.ts';
import { DropDown } from '../../../extensions/dark-theme/ui/controls/drop-down.ts';
import { AdvancedIcon } from '../../../extensions/dark-theme/ui/controls/icons/advanced-icon.ts';
import { DeleteIcon } from '../../../extensions/dark-theme/ui/controls/icons/delete-icon.ts';
import { HelpIcon } from '../../../extensions/dark-theme/ui/controls/icons/help-icon.ts';
import { KeyboardIcon } from '../../../extensions/dark-theme/ui/controls/icons/keyboard-icon.ts';
import { ListIcon } from '../../../extensions/dark-theme/ui/controls/icons/list-icon.ts';
import { SettingsIcon } from '../../../extensions/dark-theme/ui/controls/icons/settings-icon.ts';
import { WatchIcon } from '../../../extensions/dark-theme/ui/controls/icons/watch-icon.ts';
import { MessageBox } from '../../../extensions/dark-theme/ui/controls/message-box.ts';
import { MultiSwitch } from '../../../extensions/dark-theme/ui/controls/multi-switch.ts';
import { NavButton } from '../../../extensions/dark-theme/ui/controls/nav-button.ts';
import { Overlay } from '../../../extensions/dark-theme/ui/controls/overlay.ts';
import { PopupTabPanel } from '../../../extensions/dark-theme/ui/controls/popup-tab-panel.ts';
import { ResetButton } from '../../../extensions/dark-theme/ui/controls/reset-button.ts';
import { Select } from '../../../extensions/dark-theme/ui/controls/select.ts';
import { ShortcutLink } from '../../../extensions/dark-theme/ui/controls/shortcut-link.ts';
import { Slider } from '../../../extensions/dark-theme/ui/controls/slider.ts';
import { TabPanel } from '../../../extensions/dark-theme/ui/controls/tab-panel.ts';
import { TextBox } from '../../../extensions/dark-theme/ui/controls/text-box.ts';
import { TextList } from '../../../extensions/dark-theme/ui/controls/text-list.ts';
import { TimeRangePicker } from '../../../extensions/dark-theme/ui/controls/time-range-picker.ts';
import { Toggle } from '../../../extensions/dark-theme/ui/controls/toggle.ts';
import { UpDown } from '../../../extensions/dark-theme/ui/controls/up-down.ts';
import { VirtualScroll } from '../../../extensions/dark-theme/ui/controls/virtual-scroll.ts';
import {
  m,
  sync,
  withForms,
  withState,
} from '../../../extensions/dark-theme/ui/tessaline/index.ts';
import type { Child } from '../../../extensions/dark-theme/ui/tessaline/index.ts';

/**
 * The settings the gallery is drawn from. Gallery reads this object anew at every drawing, while
 * take and change write to it in place, so it has to remain the same object. Some starting values
 * are edge cases on purpose of the tests: scheme is not among schemes, rows is empty with -1 as
 * its target, 9:00 has a one-digit hour, and sites holds a path and a wildcard. Tests look for
 * several of these values by their text, such as Gone and Alt+Shift+D.
 */
const values = {
  engine: 'Dynamic',
  enabled: true,
  detected: false,
  contrast: 90,
  stroke: 0,
  brightness: 105,
  sepia: 0,
  background: '#263a47',
  scrollbar: 'auto',
  behavior: 'onoff',
  scheme: 'Gone',
  schemes: ['Default', 'Other'],
  font: 'system-ui',
  sites: ['maps.example.com', 'shop.example.org/orders', '*.example.edu'],
  isListFocused: false,
  rows: [] as string[],
  targetRow: -1,
  hours: ['18:00', '9:00'] as [string, string],
  shortcut: 'Alt+Shift+D' as string | null,
  tab: 'general',
  popupTab: 'Filter',
  isAsking: false,
};

/**
 * Derived from the starting values, so a setting added there is accepted by take and change at
 * once. That is why some values carry a cast: without it hours would be a list of any length
 * instead of a pair, and shortcut would not admit null.
 */
type Values = typeof values;

/** What the controls have reported since the last change from outside. */
let reports: unknown[] = [];

/**
 * Makes the callback through which a control hands over a new value. It plays the part of the page
 * that owns the setting: take('contrast')(95) adds 95 to the reports, stores it as contrast and
 * draws, so the control is given 95 back. The type parameter ties the value to the setting's name,
 * so a number cannot be stored as engine.
 */
function take<Name extends keyof Values>(name: Name): (value: Values[Name]) => void {
  return (value) => {
    reports.push(value);
    // Stored before the drawing, which reads it; the other way round the controls would be drawn
    // with the old value.
    values[name] = value;
    draw();
  };
}

/**
 * Hands over the reports and empties the list in one step. After Static and Dynamic were chosen,
 * the first call returns both and a second returns an empty list. Tests call it through
 * page.evaluate, so a control has to report values that can be serialized.
 */
export function takeReports(): unknown[] {
  return reports.splice(0);
}

/** As when another page has changed a setting. */
export function change(changes: Partial<Values>): void {
  // Settings that are not named keep their values, so an empty object changes nothing and merely
  // draws again.
  Object.assign(values, changes);
  // Emptied before the drawing, not after it, so a control that reports something merely because
  // it was drawn is still caught.
  reports = [];
  draw();
}

/**
 * Brings the body of the page in line with the current settings. It runs once when the page is
 * opened and again after every take and change. Gallery returns a body node, to match the element
 * given here, and needs no properties because it reads the settings itself. Tests count on a
 * repeated drawing keeping the elements in place, along with the focus, open lists and half-typed
 * text.
 */
export function draw(): void {
  sync(document.body, m(Gallery));
}

/**
 * The 17rem of main are 272 pixels at a root size of 16, the width openGallery gives the desktop
 * page. Both limited heights matter to the scrolling tests: the list of texts shows four rows at a
 * time, and the list of rows shows three of 20 pixels. A change to either alters how far they
 * scroll.
 */
const style = `
  main { display: grid; gap: 1rem; inline-size: 17rem; margin-inline: auto; padding: 1rem; }
  section { display: grid; gap: var(--gap); }
  h1 { margin: 0; font-size: 1rem; }
  svg { display: block; inline-size: 1rem; block-size: 1rem; }
  #sliders { padding-inline: 0.75rem; border-radius: var(--radius-group); background: var(--raised); }
  #buttons, #icons { display: flex; flex-wrap: wrap; }
  #sites > div { border: 1px solid var(--line); border-radius: var(--radius); overflow: hidden; }
  .text-list { max-block-size: calc(4 * var(--row)); }
  .rows { max-block-size: 60px; overflow: auto; }
`;

/**
 * The order counts in the key tests: sans-serif is one step below serif, and fantasy is the first
 * that begins with the letter F, in either case.
 */
const fonts = ['serif', 'sans-serif', 'monospace', 'cursive', 'fantasy', 'system-ui'];
/**
 * Wrapped once, outside Gallery, so that every drawing names the same component instead of
 * wrapping Select anew.
 */
const FontSelect = withState(Select);

/**
 * Describes the whole page from the current settings. Most controls get a value from there and
 * give a new one back through take, which closes the circle: report, store, draw. Others are there
 * for their looks and have fixed properties or empty handlers. The message box exists only while
 * isAsking is true, so storing false is what removes it.
 */
const Gallery = withForms(() =>
  m(
    'body',
    {},
    m('style', {}, style),
    m(
      'main',
      {},
      m('h1', {}, 'Controls'),
      part(
        'buttons',
        m(Button, { onclick: () => take('isAsking')(true) }, 'Ask'),
        m(Button, { disabled: true }, 'Disabled'),
        m(Button, { class: 'button--apply' }, 'Apply'),
        m(NavButton, { onClick: () => {} }, m(SettingsIcon, {}), 'Settings'),
        m(ResetButton, { onClick: () => {} }, 'Reset'),
      ),
      part(
        'switches',
        m(MultiSwitch, {
          options: ['Dynamic', 'Filter', 'Filter+', 'Static'],
          value: values.engine,
          onChange: take('engine'),
          label: 'Engine',
        }),
        m(Toggle, {
          checked: values.enabled,
          labelOn: 'On',
          labelOff: 'Off',
          onChange: take('enabled'),
          label: 'Extension',
        }),
      ),
      part(
        'marks',
        m(CheckBox, {
          checked: values.enabled,
          // This control passes on the event of its input, not a value, so the new state is read
          // from the element. It shares enabled with the toggle above, and a change to one shows
          // in both.
          onchange: ({ currentTarget }) => take('enabled')(currentTarget.checked),
          label: 'Enabled',
        }),
        m(CheckButton, {
          checked: values.detected,
          label: 'Detect dark theme',
          description: "Will override website's dark theme",
          onChange: take('detected'),
        }),
      ),
      part(
        'steps',
        m(UpDown, {
          value: values.contrast,
          min: 50,
          max: 150,
          step: 5,
          default: 100,
          name: 'Contrast',
          onChange: take('contrast'),
        }),
        m(UpDown, {
          value: values.stroke,
          min: 0,
          max: 1,
          step: 0.1,
          default: 0,
          name: 'Text stroke',
          onChange: take('stroke'),
        }),
      ),
      part(
        'sliders',
        m(Slider, {
          value: values.brightness,
          min: 50,
          max: 150,
          step: 1,
          // Shapes the shown text only: at 100 the slider shows 100% and still reports the number
          // 100.
          formatValue: (value) => `${value}%`,
          onChange: take('brightness'),
          label: 'Brightness',
        }),
        m(Slider, {
          value: values.sepia,
          min: 0,
          max: 100,
          step: 5,
          formatValue: (value) => `${value}%`,
          onChange: take('sepia'),
          label: 'Sepia',
        }),
      ),
      part(
        'texts',
        m(TextBox, { 'value': 'example.org', 'aria-label': 'Filled' }),
        m(TextBox, { 'placeholder': 'example.com/path', 'aria-label': 'Empty' }),
        m(TimeRangePicker, {
          startTime: values.hours[0],
          endTime: values.hours[1],
          onChange: take('hours'),
        }),
      ),
      part(
        'drop-downs',
        m(DropDown<string>, {
          options: [
            { id: 'onoff', content: 'Toggle on/off' },
            { id: 'scheme', content: 'Toggle dark/light' },
            { id: 'none', content: 'Nothing' },
          ],
          selected: values.behavior,
          onChange: take('behavior'),
          label: 'Behavior',
        }),
        m(DropDown<string>, {
          options: values.schemes.map((id) => ({ id, content: id })),
          selected: values.scheme,
          onChange: take('scheme'),
          label: 'Scheme',
        }),
      ),
      part(
        'fonts',
        m(FontSelect, {
          value: values.font,
          options: Object.fromEntries(
            fonts.map((font) => [font, m('span', { style: { 'font-family': font } }, font)]),
          ),
          onChange: take('font'),
          label: 'Font',
        }),
      ),
      part(
        'colors',
        m(ColorPicker, {
          color: values.background,
          onChange: take('background'),
          canReset: true,
          // The handler is given no colour, so the gallery picks one. Through take, a reset is
          // reported and drawn like any other choice.
          onReset: () => take('background')('#181a1b'),
          label: 'Background',
        }),
        m(ColorDropDown, {
          value: values.scrollbar,
          colorSuggestion: '#959799',
          hasDefaultOption: true,
          hasAutoOption: true,
          onChange: take('scrollbar'),
          onReset: () => take('scrollbar')(''),
          label: 'Scrollbar',
        }),
      ),
      part(
        'sites',
        m(TextList, {
          values: values.sites,
          placeholder: 'example.com/path',
          isFocused: values.isListFocused,
          onChange: take('sites'),
          label: 'Site',
        }),
        m(VirtualScroll, {
          root: m('div', { class: 'rows' }, 'Nothing'),
          items: values.rows.map((row) => m('div', { style: { height: '20px' } }, row)),
          scrollToIndex: values.targetRow,
        }),
      ),
      part(
        'shortcuts',
        m(ShortcutLink, {
          commandName: 'toggle',
          shortcuts: { toggle: 'Alt+Shift+D' },
          // Receives null or undefined when no shortcut is set, and the invitation then takes its
          // place.
          textTemplate: (shortcut) => shortcut ?? 'Click to set the shortcut',
          // The browser refuses this one.
          onSetShortcut: async (shortcut) => {
            // Recorded without take, so nothing is stored or drawn from here. The link learns the
            // outcome from the returned value alone.
            reports.push(shortcut);
            // The answer is the shortcut now in force. Ctrl+Shift+K comes back as it was given,
            // while Ctrl+T is answered with the stored one, Alt+Shift+D at the start.
            return shortcut === 'Ctrl+T' ? values.shortcut : shortcut;
          },
        }),
      ),
      part(
        'tabs',
        m(
          TabPanel,
          { activeTabId: values.tab, onTabChange: take('tab') },
          m(TabPanel.Tab, { id: 'general', label: 'General', icon: m(SettingsIcon, {}) }, 'First'),
          m(TabPanel.Tab, { id: 'about', label: 'About', icon: m(HelpIcon) }, 'Second'),
        ),
        m(PopupTabPanel, {
          tabs: { Filter: m('input', { 'aria-label': 'In the first' }), More: 'Second' },
          tabLabels: { Filter: 'Filter', More: 'More' },
          activeTab: values.popupTab,
          onSwitchTab: take('popupTab'),
        }),
      ),
      part(
        'icons',
        ...[AdvancedIcon, DeleteIcon, HelpIcon, KeyboardIcon, ListIcon].map((icon) => m(icon)),
        m(SettingsIcon, {}),
        m(SettingsIcon, { color: 'orange' }),
        m(WatchIcon, { hours: 9, minutes: 10 }),
      ),
    ),
    values.isAsking
      ? m(MessageBox, {
          caption: 'Are you sure you want to remove Theme 2?',
          // Leaves isAsking alone, since the box closes through onCancel, which it calls after
          // this one.
          onOK: () => reports.push('OK'),
          onCancel: () => take('isAsking')(false),
        })
      : null,
    m(Overlay, {}),
  ),
);

/**
 * Puts controls into a section with the given id, each in a div of its own. Tests find controls by
 * that id and by place, as in #drop-downs div:last-child, so adding a control or changing the
 * order can point them at a different one.
 */
function part(id: string, ...controls: Child[]): Child {
  return m('section', { id }, ...controls.map((control) => m('div', {}, control)));
}

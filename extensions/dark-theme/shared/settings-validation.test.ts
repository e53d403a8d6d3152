/*
 * Checks which values the validation keeps, replaces or removes, and the messages it gives for
 * them. Repairs happen in place, so several tests look at the object they passed in rather than at
 * the one returned. For the same reason the inputs are built from copies of the defaults, which
 * serve as the standard to compare with.
 */
import { expect, test } from 'vitest';
import { isTime, validateSettings, validateTheme } from './settings-validation.ts';
import { DEFAULT_SETTINGS, DEFAULT_THEME } from './settings.ts';

test('the defaults are valid', () => {
  // Without the copy, the settings would be compared with themselves.
  const settings = structuredClone(DEFAULT_SETTINGS);
  expect(validateSettings(settings)).toEqual({ settings: DEFAULT_SETTINGS, errors: [] });
});

test.each([{ value: [] }, { value: null }, { value: 'text' }])(
  '$value gives the defaults',
  ({ value }) => {
    expect(validateSettings(value)).toEqual({
      settings: DEFAULT_SETTINGS,
      errors: ['Settings are not a plain object'],
    });
  },
);

test('missing fields stay missing, unknown ones stay; only the theme is asked for', () => {
  const settings = { unknown: [1] };
  // The missing theme is reported but not added, as the next line shows on the object that was
  // passed in.
  expect(validateSettings(settings).errors).toEqual(['Theme is not a plain object']);
  expect(settings).toEqual({ unknown: [1] });
});

// The string "1" fails because values are compared without conversion. "autoXYZ" and "x#123456"
// each contain a valid colour value, so they pass unless the expression is anchored at both ends
// for both alternatives.
test.each([
  { field: 'mode', value: true },
  { field: 'mode', value: '1' },
  { field: 'brightness', value: 250 },
  { field: 'textStroke', value: 1.5 },
  { field: 'fontFamily', value: '' },
  { field: 'engine', value: 'toString' },
  { field: 'darkSchemeTextColor', value: '#fff' },
  { field: 'scrollbarColor', value: 'autoXYZ' },
  { field: 'selectionColor', value: 'x#123456' },
])('a theme gets the default for $field $value', ({ field, value }) => {
  const { theme, errors } = validateTheme({ ...DEFAULT_THEME, [field]: value });
  expect(theme).toEqual(DEFAULT_THEME);
  expect(errors).toEqual([`Unexpected value for "${field}": ${JSON.stringify(value)}`]);
});

test.each([
  { field: 'scrollbarColor', value: '' },
  { field: 'scrollbarColor', value: 'AUTO' },
  { field: 'selectionColor', value: '' },
  { field: 'selectionColor', value: '#AbCdEf' },
  { field: 'mode', value: 0 },
])('a theme keeps $field "$value"', ({ field, value }) => {
  const theme = { ...DEFAULT_THEME, [field]: value };
  // A replacement would leave a message, so the empty list shows that the value was kept.
  expect(validateTheme(theme)).toEqual({ theme, errors: [] });
});

test('wrong list entries go, each named once', () => {
  const settings = { theme: { ...DEFAULT_THEME }, enabledFor: ['site.test', '', 5, ''] };
  // The empty string is in the list twice but in the message once.
  expect(validateSettings(settings).errors).toEqual(['Array "enabledFor" has wrong values: ""; 5']);
  expect(settings.enabledFor).toEqual(['site.test']);
});

test('a preset may be without sites, a site theme not', () => {
  const theme = { ...DEFAULT_THEME };
  const presets = [{ id: 'preset-1', name: 'Theme 1', urls: [], theme }];
  const { settings, errors } = validateSettings({
    theme,
    presets,
    customThemes: [{ url: [], theme }],
  });
  // Exactly one message, about the site themes, means that the preset with no sites raised none.
  expect(errors).toEqual([expect.stringContaining('Array "customThemes"')]);
  expect(settings.presets).toEqual(presets);
});

test('a site theme with a wrong value goes whole, and is told with the value repaired', () => {
  const rightTheme = { url: ['site.test'], theme: { ...DEFAULT_THEME } };
  const wrongTheme = { url: ['site.test'], theme: { ...DEFAULT_THEME, contrast: 300 } };
  const settings = { theme: { ...DEFAULT_THEME }, customThemes: [wrongTheme, rightTheme] };
  // The message quotes the entry after the check has put the default 100 in place of contrast 300,
  // so its text equals that of the right theme.
  expect(validateSettings(settings).errors).toEqual([
    `Array "customThemes" has wrong values: ${JSON.stringify(rightTheme)}`,
  ]);
  expect(settings.customThemes).toEqual([rightTheme]);
});

// In the first row the valid `enabled: true` is lost together with the unknown mode: the result
// has the default false.
test.each([
  { field: 'automation', value: { enabled: true, mode: 'moon' } },
  { field: 'time', value: { activation: '18:00', deactivation: '24:00' } },
  { field: 'location', value: { latitude: '52', longitude: null } },
] as const)('a nested record with one wrong value falls back whole: $field', ({ field, value }) => {
  const { settings, errors } = validateSettings({ theme: { ...DEFAULT_THEME }, [field]: value });
  expect(settings[field]).toEqual(DEFAULT_SETTINGS[field]);
  expect(errors).toEqual([`Unexpected value for "${field}": ${JSON.stringify(value)}`]);
});

test('repairs never reach back into the defaults', () => {
  // A theme that is no object is replaced by the default one. If that were not a copy, the 50 set
  // below would end up in `DEFAULT_THEME`.
  const { settings } = validateSettings({ theme: 'dark' });
  settings.theme!.brightness = 50;
  expect(DEFAULT_THEME.brightness).toBe(100);
});

// Hours may have one digit, minutes need two, and nothing may stand around the time.
test.each([
  { time: '0:00', expected: true },
  { time: '09:05', expected: true },
  { time: '23:59', expected: true },
  { time: '24:00', expected: false },
  { time: '9:5', expected: false },
  { time: ' 9:05', expected: false },
])('$time is a time: $expected', ({ time, expected }) => {
  expect(isTime(time)).toBe(expected);
});

/*
 * Feeds text to `readSettingsFile` and compares the whole result, so a success has to carry a
 * change without a failure, and a refusal the reverse. Parsing, validation and the filling in of
 * defaults run for real; just the console is muted.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { readSettingsFile } from './settings-file.ts';
import { DEFAULT_SETTINGS, DEFAULT_THEME } from './settings.ts';

// Refusals are logged with `console.error`, which would clutter the output. Vitest runs the
// returned function after each test, which puts the real method back.
beforeEach(() => {
  const log = vi.spyOn(console, 'error').mockImplementation(() => {});
  return () => log.mockRestore();
});

test('exported settings come back as they were', () => {
  const settings = { ...DEFAULT_SETTINGS, customThemes: [], disabledFor: ['a.com'] };
  expect(readSettingsFile(JSON.stringify(settings, null, 4))).toEqual({ change: settings });
});

test('members that a file leaves out are the default ones, settings stay as they are', () => {
  const theme = { brightness: 80 };
  const file = {
    theme,
    presets: [{ id: 'preset-1', name: 'Theme 1', urls: [], theme }],
    customThemes: [{ url: ['a.com'], theme }],
    automation: { enabled: true },
    time: { activation: '20:00' },
    location: { latitude: 52 },
  };
  // The file's 80 has to win over the default 100, so the defaults are spread first.
  const fullTheme = { ...DEFAULT_THEME, brightness: 80 };
  expect(readSettingsFile(JSON.stringify(file)).change).toEqual({
    theme: fullTheme,
    presets: [{ ...file.presets[0], theme: fullTheme }],
    customThemes: [{ url: ['a.com'], theme: fullTheme }],
    automation: { enabled: true, mode: '', behavior: 'OnOff' },
    time: { activation: '20:00', deactivation: '9:00' },
    location: { latitude: 52, longitude: null },
  });
});

const prefix = 'The given file has incorrect JSON: ';

// A null text is parsed as "null", which is valid JSON but no object. The last row has two faults:
// 250 is above the 200 allowed for brightness, and "enabledFor" holds an empty string. The theme
// is checked before the lists, so its fault is the one quoted.
test.each([
  { text: '{', failure: 'Failed to read file' },
  { text: null, failure: `${prefix}Settings are not a plain object` },
  { text: '[]', failure: `${prefix}Settings are not a plain object` },
  { text: '{"enabled":true}', failure: `${prefix}Theme is not a plain object` },
  {
    text: '{"theme":{"brightness":250},"enabledFor":[""]}',
    failure: `${prefix}2 errors, including Unexpected value for "brightness": 250`,
  },
])('$text is refused', ({ text, failure }) => {
  expect(readSettingsFile(text)).toEqual({ failure });
});

/*
 * Checks which theme a tab gets and where its changes are sent. The helper builds settings with
 * three themes and a connector that records calls instead of making them, then returns the record
 * along with the choice under test.
 */
import { expect, test } from 'vitest';
import { DEFAULT_SETTINGS, DEFAULT_THEME } from '../../shared/settings.ts';
import type { UIDataRecord } from '../../shared/ui-data.ts';
import type { Connector } from '../connector.ts';
import { getCurrentThemePreset } from './current-theme-preset.ts';

/**
 * Brightness tells the source: 1 is the global theme, 2 the preset, 3 the custom one. a.example is
 * in both lists, so it also shows that the custom theme wins.
 */
function choose(url: string, given: Partial<UIDataRecord> = {}) {
  const sent: object[] = [];
  const actions = {
    setTheme: (theme: object) => sent.push({ theme }),
    // The change is written into the very records that are sent. Without a copy, the first entry
    // would later show the second change as well.
    changeSettings: (settings: object) => sent.push(structuredClone(settings)),
  } as unknown as Connector;
  const theme = (brightness: number) => ({ ...DEFAULT_THEME, brightness });
  const settings = {
    ...DEFAULT_SETTINGS,
    theme: theme(1),
    presets: [{ id: 'p', name: 'Preset', urls: ['a.example', 'b.example'], theme: theme(2) }],
    customThemes: [{ url: ['a.example'], theme: theme(3), builtIn: false }],
    automation: { enabled: true, mode: 'system', behavior: 'Scheme' },
  };
  const data = { settings, activeTab: { url }, forcedScheme: null, ...given } as UIDataRecord;
  return { sent, ...getCurrentThemePreset({ data, actions }) };
}

test.each([
  { url: 'https://a.example/', brightness: 3, list: 'customThemes' },
  { url: 'https://b.example/', brightness: 2, list: 'presets' },
])('$url has the theme of $list, where changes add up', ({ url, brightness, list }) => {
  const { theme, change, sent } = choose(url);
  expect(theme.brightness).toBe(brightness);
  change({ contrast: 50 });
  change({ sepia: 10 });
  expect(sent).toHaveLength(2);
  // The data is not renewed between the calls, so the second message must carry the contrast of
  // the first too.
  const changed = { theme: { brightness, contrast: 50, sepia: 10 } };
  expect(sent[1]).toMatchObject({ [list]: [changed] });
});

test('a mode chosen by hand ends the automation that would choose it', () => {
  const given = { forcedScheme: 'light', isEnabled: true } as const;
  const { theme, change, sent } = choose('https://c.example/', given);
  expect(theme).toMatchObject({ brightness: 1, mode: 0 });
  change({ mode: 1 });
  // The theme goes first, then the automation is switched off with its other fields kept. The
  // enabled value comes from isEnabled in the data, not from the settings.
  expect(sent).toEqual([
    { theme: { mode: 1 } },
    { enabled: true, automation: { enabled: false, mode: 'system', behavior: 'Scheme' } },
  ]);
});

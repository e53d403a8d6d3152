/*
 * Checks how one page moves between the theme lists of the settings. Cases give bare address
 * lists, createSettings wraps them into records, and chooseTheme's result is boiled down to
 * address lists again for comparison. The later tests look at the theme a new entry starts with,
 * at the order in which the lists are asked, and at which addresses can stand in a list.
 */
import { expect, test } from 'vitest';
import { DEFAULT_THEME } from '../../shared/settings.ts';
import { canBeListed, chooseTheme, getThemeChoice, themeChoices } from './site-themes.ts';

const { DEFAULT, ADD_PRESET, CUSTOM } = themeChoices;
const url = 'https://www.site.example:8080/page';
const host = 'www.site.example:8080';
const globalTheme = { ...DEFAULT_THEME, brightness: 80 };

interface Lists {
  customs?: string[][];
  presets?: Record<string, string[]>;
}

/**
 * A preset's name serves as its id too, so the choice 'B' finds the preset that the expected lists
 * call B.
 */
function createSettings({ customs = [], presets = {} }: Lists) {
  return {
    theme: globalTheme,
    customThemes: customs.map((urls) => ({ url: urls, theme: DEFAULT_THEME })),
    presets: Object.entries(presets).map(([name, urls]) => ({
      id: name,
      name,
      urls,
      theme: DEFAULT_THEME,
    })),
  };
}

// A custom theme goes as a whole when one of its addresses matches, so 'other' goes with
// '*.example'; a preset loses just the matching addresses. For 'B', the site leaves A and B first
// and is then added at B's end, giving ['b', host]. A new preset takes the lowest free number:
// with 1 and 3 in use it becomes 'Theme 2', placed last.
test.each<{ choice: string; before: Lists; after: Lists }>([
  {
    choice: DEFAULT,
    before: { customs: [['*.example', 'other'], ['other']], presets: { A: [host], B: ['other'] } },
    after: { customs: [['other']], presets: { A: [], B: ['other'] } },
  },
  {
    choice: 'B',
    before: { presets: { A: ['*.example', 'other'], B: ['site.example:8080', 'b'] } },
    after: { presets: { A: ['other'], B: ['b', host] } },
  },
  { choice: CUSTOM, before: { customs: [[host], ['a']] }, after: { customs: [['a'], [host]] } },
  {
    choice: ADD_PRESET,
    before: { presets: { 'Theme 1': [], 'Theme 3': [host] } },
    after: { presets: { 'Theme 1': [], 'Theme 3': [], 'Theme 2': [host] } },
  },
  {
    choice: ADD_PRESET,
    before: { presets: { 'Theme 1': [], 'Theme 2': [] } },
    after: { presets: { 'Theme 1': [], 'Theme 2': [], 'Theme 3': [host] } },
  },
])('choosing $choice leaves one theme that names the site', ({ choice, before, after }) => {
  const { customThemes, presets } = chooseTheme(createSettings(before), url, choice);
  expect(customThemes.map((custom) => custom.url)).toEqual(after.customs ?? []);
  // Keyed by name, so the order of the presets is not compared, unlike that of the custom themes
  // above.
  expect(Object.fromEntries(presets.map(({ name, urls }) => [name, urls]))).toEqual(
    after.presets ?? {},
  );
});

test('new themes begin as the global one', () => {
  const settings = createSettings({});
  expect(chooseTheme(settings, url, CUSTOM).customThemes[0]?.theme).toEqual(globalTheme);
  expect(chooseTheme(settings, url, ADD_PRESET).presets[0]).toMatchObject({
    id: expect.stringMatching(/^preset-[0-9a-f]{32}$/),
    theme: globalTheme,
  });
});

test("a site's own theme wins over a preset", () => {
  const presets = { A: [host] };
  expect(getThemeChoice(createSettings({ customs: [[host]], presets }), url)).toBe(CUSTOM);
  expect(getThemeChoice(createSettings({ presets }), url)).toBe('A');
  expect(getThemeChoice(createSettings({}), url)).toBe(DEFAULT);
});

// The last two both have an empty host; the "file:" protocol alone makes the difference.
test.each([
  [url, true],
  ['file:///home/reader/page.html', true],
  ['about:config', false],
])('%s can be listed: %s', (address, expected) => expect(canBeListed(address)).toBe(expected));

import { beforeEach, expect, test } from 'vitest';
import { DEFAULT_THEME } from '../settings.ts';
import { modifyBackgroundColor, modifyBorderColor, modifyForegroundColor } from './modify.ts';
import { parseColorWithCache } from './parse.ts';
import { clearColorPalette, getColorPalette, setVariableWriter } from './registry.ts';

const modifiers = {
  background: modifyBackgroundColor,
  text: modifyForegroundColor,
  border: modifyBorderColor,
};
type Role = keyof typeof modifiers;

const dark = { ...DEFAULT_THEME, mode: 1 } as const;
const light = { ...DEFAULT_THEME, mode: 0 } as const;

function modify(role: Role, text: string, theme = DEFAULT_THEME, shouldRegister = false): string {
  return modifiers[role](parseColorWithCache(text)!, theme, shouldRegister);
}

beforeEach(clearColorPalette);

test.each<[Role, string, string]>([
  ['background', 'white', '#181a1b'],
  ['background', 'black', '#000000'],
  ['background', 'red', '#cc0000'],
  ['background', 'yellow', '#999900'],
  ['background', 'rgba(255, 255, 255, 0.5)', 'rgba(24, 26, 27, 0.5)'],
  ['text', 'black', '#e8e6e3'],
  ['text', 'white', '#e8e6e3'],
  ['text', 'red', '#ff1a1a'],
  ['text', 'rgb(0, 64, 255)', '#3391ff'],
  ['border', 'white', '#303436'],
  ['border', 'rgb(64, 64, 64)', '#776e62'],
])('a dark %s for %s is %s', (role, color, expected) => {
  expect(modify(role, color, dark)).toBe(expected);
});

test.each<Role>(['background', 'text', 'border'])('a light %s keeps its lightness', (role) => {
  expect(modify(role, 'white', light)).toBe('#dcdad7');
  expect(modify(role, 'black', light)).toBe('#181a1b');
});

test("the theme's sliders act on a colour that was modified before", () => {
  const gray = modify('background', 'red', { ...dark, grayscale: 100 });
  expect(gray).toBe('#2b2b2b');
  expect(modify('background', 'red', dark)).toBe('#cc0000');
});

test('a registered colour keeps its property and value until the palette is emptied', () => {
  const reference = 'var(--noctilumen-background-ffffff, #181a1b)';
  expect(modify('background', 'white', dark, true)).toBe(reference);
  expect(modify('background', 'white', light, true)).toBe(reference);
  clearColorPalette();
  expect(modify('background', 'white', light, true)).toContain('#dcdad7');
});

test('a translucent colour stays so beside an opaque one, also in a new theme', () => {
  const texts = ['rgba(255, 255, 255, 0.1)', 'white'];
  texts.forEach((text) => modify('background', text, dark, true));
  const { background } = getColorPalette();
  clearColorPalette();
  expect(background.map((color) => modifyBackgroundColor(color, light))).toEqual([
    'var(--noctilumen-background-ffffff1a, rgba(220, 218, 215, 0.1))',
    'var(--noctilumen-background-ffffff, #dcdad7)',
  ]);
});

test('a new writer gets the properties of before and those to come', () => {
  const written: Record<string, string> = {};
  modify('text', 'black', dark, true);
  setVariableWriter((name, value) => (written[name] = value));
  modify('border', 'white', dark, true);
  setVariableWriter(null);
  modify('border', 'black', dark, true);
  expect(written).toEqual({
    '--noctilumen-text-000000': '#e8e6e3',
    '--noctilumen-border-ffffff': '#303436',
  });
});

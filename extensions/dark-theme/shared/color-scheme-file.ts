/**
 * The colour-scheme file: sections of a name, an empty line and an entry for the light mode, the
 * dark mode or both.
 *
 *     Paper
 *
 *     LIGHT
 *     background: #fdf6e3
 *     text: #586e75
 *
 *     DARK
 *     background: #002b36
 *     text: #93a1a1
 */
import { DEFAULT_COLORS } from './settings.ts';
import type { ColorSchemeEntry, ColorSchemesRecord } from './ui-data.ts';

/**
 * Takes in the empty line after the row of signs, so that the next section begins with its name.
 */
const SEPERATOR = `${'='.repeat(32)}\n\n`;
const DEFAULT_NAME = 'Default';

const variants = { LIGHT: 'light', DARK: 'dark' } as const;
type Variant = keyof typeof variants;

export const DEFAULT_COLORSCHEME: ColorSchemesRecord = {
  light: { [DEFAULT_NAME]: createEntry(DEFAULT_COLORS.lightScheme) },
  dark: { [DEFAULT_NAME]: createEntry(DEFAULT_COLORS.darkScheme) },
};

function createEntry({ background, text }: { background: string; text: string }): ColorSchemeEntry {
  return { backgroundColor: background, textColor: text };
}

/** A fault of the file, told to its author. */
class ColorSchemeError extends Error {}

interface ColorSchemeSection {
  name: string;
  entries: { variant: Variant; entry: ColorSchemeEntry }[];
}

/** Reads up to the first fault; what stands before it is in the result. */
export function parseColorSchemeConfig(text: string): {
  result: ColorSchemesRecord;
  error: string | null;
} {
  // Maps take `__proto__` as a name like others, and `Object.fromEntries` makes it a key of its
  // own.
  const schemes = {
    light: new Map<string, ColorSchemeEntry>(),
    dark: new Map<string, ColorSchemeEntry>(),
  };
  const names: string[] = [];
  let error: string | null = null;
  try {
    for (const section of text.split(SEPERATOR)) {
      // A section is read whole before anything of it is stored: a fault in its second entry drops
      // the first one too.
      const { name, entries } = parseSection(section.split('\n'), names);
      entries.forEach(({ variant, entry }) => schemes[variants[variant]].set(name, entry));
      names.push(name);
    }
  } catch (reason) {
    // Errors of other kinds are no fault of the file and go on to the caller.
    if (!(reason instanceof ColorSchemeError)) throw reason;
    error = reason.message;
  }
  const result = {
    light: Object.fromEntries(schemes.light),
    dark: Object.fromEntries(schemes.dark),
  };
  return { result, error };
}

function parseSection(lines: string[], earlierNames: string[]): ColorSchemeSection {
  const name = parseName(lines, earlierNames);
  // `parseEntry` would refuse an empty line here too, but its message would say "3rd" and "line"
  // in the general form; a section cut off after its name gets this one.
  if (!lines[2]) {
    throw new ColorSchemeError(`The third line of the color scheme "${name}" is not defined.`);
  }
  const first = parseEntry(lines, 3, name);
  // Anything on the seventh line counts as the start of a second entry.
  const hasSecondEntry = Boolean(lines[6]);
  const entries = hasSecondEntry ? [first, parseEntry(lines, 7, name)] : [first];

  const lastLine = hasSecondEntry ? 9 : 5;
  const rest = lines.slice(lastLine);
  // The line after a single entry is anybody's.
  if (rest.length > 2 || (hasSecondEntry && rest.some(Boolean))) {
    throw new ColorSchemeError(`The color scheme "${name}" doesn't end with 1 new line.`);
  }
  if (first.variant === entries[1]?.variant) {
    throw new ColorSchemeError(`The color scheme "${name}" has the same variant twice.`);
  }
  return { name, entries };
}

/**
 * Earlier names are searched before the order is checked, so the names A, B, A are told as a
 * double, not as a wrong order.
 */
function parseName([name, secondLine]: string[], earlierNames: string[]): string {
  if (!name) throw new ColorSchemeError('No color scheme name was found.');
  if (earlierNames.includes(name)) {
    throw new ColorSchemeError(`The color scheme name "${name}" is already defined.`);
  }
  // Neither the first name nor one right after Default is compared: Default, Ash, Birch passes,
  // while B, A fails.
  const previousName = earlierNames.at(-1) ?? DEFAULT_NAME;
  if (previousName !== DEFAULT_NAME && name.localeCompare(previousName) < 0) {
    throw new ColorSchemeError(`The color scheme name "${name}" is not in alphabetical order.`);
  }
  if (secondLine) {
    throw new ColorSchemeError(`The second line of the color scheme "${name}" is not empty.`);
  }
  return name;
}

/** Reads the entry whose variant stands on the given line, counted from 1. */
function parseEntry(lines: string[], firstLine: number, name: string) {
  const fail = (line: number, fault: string): never => {
    throw new ColorSchemeError(
      `The ${humanizeNumber(line)} line of the color scheme "${name}" ${fault}.`,
    );
  };
  // An empty line counts as missing.
  const getLine = (line: number) => lines[line - 1] || fail(line, 'is not defined');
  const getColor = (line: number, prefix: string, property: string) => {
    const text = getLine(line);
    // The prefix ends in a space, so "background:#000" is refused.
    if (!text.startsWith(prefix)) fail(line, `is not ${property} property`);
    const color = text.slice(prefix.length);
    if (!isValidHexColor(color)) fail(line, 'is not a valid hex color');
    return expandHexColor(color);
  };

  const variant = getLine(firstLine);
  // The `return` is for the type checker: without it, `variant` would stay a plain string below.
  if (variant !== 'LIGHT' && variant !== 'DARK') return fail(firstLine, 'is not a valid variant');
  // The background is read before the text, as they stand in the file, so that the first fault is
  // the one told.
  const entry: ColorSchemeEntry = {
    backgroundColor: getColor(firstLine + 1, 'background: ', 'background-color'),
    textColor: getColor(firstLine + 2, 'text: ', 'text-color'),
  };
  return { variant, entry } as const;
}

function humanizeNumber(number: number): string {
  return { 1: '1st', 2: '2nd', 3: '3rd' }[number] ?? `${number}th`;
}

/**
 * Four and eight digits, which carry an alpha, are refused, and so is anything after the digits,
 * even a space.
 */
function isValidHexColor(color: string): boolean {
  return /^#(?:[0-9a-f]{3}|[0-9a-f]{6})$/i.test(color);
}

/** "#abc" to "#aabbcc": a theme takes six digits only. */
function expandHexColor(color: string): string {
  // Six digits don't match the pattern and come back as they are.
  return color.replace(/^#(.)(.)(.)$/, '#$1$1$2$2$3$3');
}

/*
 * Defines which commands each type of site-fix file knows, and how their values turn into record
 * fields and back. Each vocabulary pairs a command with a field and a value format, and the parse
 * and format functions hand it to the shared reader and writer. The same table serves both
 * directions, so a command added to it is read and written alike. The order of a table is the
 * order in which its commands are written.
 */
import { formatCSS } from '../css-text.ts';
import type { DevToolsConfigType } from '../ui-data.ts';
import {
  formatArray,
  formatSitesFixesConfig,
  parseArray,
  parseSitesFixesConfig,
} from './format.ts';
import type { ValueFormat, Vocabulary } from './format.ts';
import type {
  DetectorHintRecord,
  DynamicThemeFixRecord,
  InversionFixRecord,
  StaticThemeRecord,
  StaticThemeSelectorList,
} from './records.ts';

const list: ValueFormat<string[]> = {
  parse: parseArray,
  // Null leaves out the command itself, so a bare INVERT, read as an empty list, is gone after
  // writing.
  format: (items) => (items.length > 0 ? formatArray(items) : null),
};

/** A list whose command says something even without a value. */
const listOrBareCommand: ValueFormat<string[]> = { parse: parseArray, format: formatArray };

/**
 * The command's presence is the value: text below it is ignored, and false is written like an
 * absent field.
 */
const flag: ValueFormat<boolean> = {
  parse: () => true,
  // The empty text keeps the command with nothing below it, while null would drop it.
  format: (isSet) => (isSet ? '' : null),
};

function textFormattedBy(format: (text: string) => string): ValueFormat<string> {
  return {
    parse: (text) => text.trim(),
    // There are two kinds of empty: an empty value drops the command, but a value that `format`
    // reduces to nothing leaves the bare command. The trim and formatArray give the text exactly
    // one line feed at its end, which the separator relies on.
    format: (text) => (text ? formatArray([format(text).trim()].filter(Boolean)) : null),
  };
}

function removeBlankLines(text: string): string {
  // Just line feeds that touch are joined, so a line that holds blanks stays.
  return text.replace(/\n+/g, '\n');
}

const dynamicThemeFixesCommands: Vocabulary<DynamicThemeFixRecord> = [
  { command: 'INVERT', field: 'invert', value: list },
  { command: 'CSS', field: 'css', value: textFormattedBy(formatCSS) },
  { command: 'IGNORE INLINE STYLE', field: 'ignoreInlineStyle', value: list },
  { command: 'IGNORE IMAGE ANALYSIS', field: 'ignoreImageAnalysis', value: list },
  { command: 'IGNORE CSS URL', field: 'ignoreCSSUrl', value: list },
];

const inversionFixesCommands: Vocabulary<InversionFixRecord> = [
  { command: 'INVERT', field: 'invert', value: list },
  { command: 'NO INVERT', field: 'noinvert', value: list },
  { command: 'REMOVE BG', field: 'removebg', value: list },
  { command: 'CSS', field: 'css', value: textFormattedBy(removeBlankLines) },
];

/**
 * Names must turn into commands of at most three words, as "neutralBgActive" does, since
 * commandPattern takes no more. The type rejects a wrong name but not a missing one: a selector
 * added to the type needs an entry here to be read.
 */
const staticThemeLists: StaticThemeSelectorList[] = [
  'neutralBg',
  'neutralBgActive',
  'neutralText',
  'neutralTextActive',
  'neutralBorder',
  'redBg',
  'redBgActive',
  'redText',
  'redTextActive',
  'redBorder',
  'greenBg',
  'greenBgActive',
  'greenText',
  'greenTextActive',
  'greenBorder',
  'blueBg',
  'blueBgActive',
  'blueText',
  'blueTextActive',
  'blueBorder',
  'fadeBg',
  'fadeText',
  'transparentBg',
  'noImage',
  'invert',
];

const staticThemeCommands: Vocabulary<StaticThemeRecord> = [
  { command: 'NO COMMON', field: 'noCommon', value: flag },
  ...staticThemeLists.map((field) => ({
    command: camelCaseToUpperCase(field),
    field,
    value: list,
  })),
];

/**
 * The target is trimmed and otherwise kept as it stands. MATCH and IFRAME keep their command even
 * with an empty list, so that an empty list and an absent field stay distinct in the file.
 */
const detectorHintsCommands: Vocabulary<DetectorHintRecord> = [
  { command: 'TARGET', field: 'target', value: textFormattedBy((text) => text) },
  { command: 'MATCH', field: 'match', value: listOrBareCommand },
  { command: 'NO DARK THEME', field: 'noDarkTheme', value: flag },
  { command: 'SYSTEM THEME', field: 'systemTheme', value: flag },
  { command: 'IFRAME', field: 'iframe', value: listOrBareCommand },
];

/**
 * The key type makes a new type of file fail to compile until it has its commands here.
 */
const commandsByType: Record<DevToolsConfigType, { command: string }[]> = {
  dynamic: dynamicThemeFixesCommands,
  filter: inversionFixesCommands,
  static: staticThemeCommands,
  detector: detectorHintsCommands,
};

/** Whether files of this type have the command; they are read without the others. */
export function isKnownCommand(type: DevToolsConfigType, name: string): boolean {
  // The comparison is exact, so callers must trim the name first.
  return commandsByType[type].some(({ command }) => command === name);
}

/** "neutralBgActive" to "NEUTRAL BG ACTIVE". */
function camelCaseToUpperCase(field: string): string {
  // A blank goes in where a small letter meets a capital: "noImage" gives "NO IMAGE". A run of
  // capitals would stay one word.
  return field.replace(/([a-z])([A-Z])/g, '$1 $2').toUpperCase();
}

/**
 * Blocks without a command give no record, and of a command given twice the later value holds.
 */
export function parseDynamicThemeFixes(text: string): DynamicThemeFixRecord[] {
  return parseSitesFixesConfig(text, dynamicThemeFixesCommands);
}

/**
 * Sorting works on a copy, so the caller's array keeps its order.
 */
export function formatDynamicThemeFixes(fixes: readonly DynamicThemeFixRecord[]): string {
  return formatSitesFixesConfig(fixes, dynamicThemeFixesCommands);
}

export function parseInversionFixes(text: string): InversionFixRecord[] {
  return parseSitesFixesConfig(text, inversionFixesCommands);
}

export function formatInversionFixes(fixes: readonly InversionFixRecord[]): string {
  return formatSitesFixesConfig(fixes, inversionFixesCommands);
}

export function parseStaticThemes(text: string): StaticThemeRecord[] {
  return parseSitesFixesConfig(text, staticThemeCommands);
}

export function formatStaticThemes(themes: readonly StaticThemeRecord[]): string {
  return formatSitesFixesConfig(themes, staticThemeCommands);
}

/**
 * A hint without IFRAME has no `iframe` field, and one with the bare command has an empty list;
 * callers must not treat the two alike.
 */
export function parseDetectorHints(text: string): DetectorHintRecord[] {
  return parseSitesFixesConfig(text, detectorHintsCommands);
}

export function formatDetectorHints(hints: readonly DetectorHintRecord[]): string {
  return formatSitesFixesConfig(hints, detectorHintsCommands);
}

/*
 * Builds the records that a new fix starts with, one function for each kind of data file, and
 * tells whether a typed text can serve as a fix's site. The samples are shared constants, which
 * the functions put into fresh records beside the given site.
 */
import type {
  DetectorHintRecord,
  DynamicThemeFixRecord,
  InversionFixRecord,
  StaticThemeRecord,
} from '../../shared/site-fixes/records.ts';
import { parseDynamicThemeFixes } from '../../shared/site-fixes/vocabularies.ts';

// What a developer starts from: each fix shows the commands that its file offers.

const selectorsToInvert = ['.example_icon-selector-to-invert', 'img[src*="image-to-invert.png"]'];

/**
 * The backslash keeps the dollar sign and braces as text of the fix instead of filling them in
 * here.
 */
const dynamicThemeCSS = `.example_color-value-inversion {
    background-color: \${rgba(128 255 164)} !important;
    color: \${black} !important;
}
.example_remove-background-image {
    background-image: none !important;
}
.example_builin-variables {
    background-color: var(--noctilumen-neutral-background) !important;
    color: var(--noctilumen-neutral-text) !important;
}`;

const inversionCSS = `.example_force-color-before-inversion {
    background-color: \${rgba(128 255 164)} !important;
    color: \${black} !important;
}`;

export function createDynamicThemeFix(site: string): DynamicThemeFixRecord {
  // The selectors are copied, so that a change to one record's list can't reach the constant or
  // other fixes.
  return {
    url: [site],
    invert: [...selectorsToInvert],
    css: dynamicThemeCSS,
    ignoreImageAnalysis: [],
    ignoreInlineStyle: [],
    ignoreCSSUrl: [],
    disableStyleSheetsProxy: false,
    disableCustomElementRegistryProxy: false,
  };
}

export function createInversionFix(site: string): InversionFixRecord {
  return {
    url: [site],
    invert: [...selectorsToInvert],
    noinvert: ['.example_icon-to-not-invert'],
    removebg: ['.example_remove-background'],
    css: inversionCSS,
  };
}

export function createStaticTheme(site: string): StaticThemeRecord {
  // With the sites as its only key, such a record is held back by the editor when it sends the
  // fixes.
  return { url: [site] };
}

export function createDetectorHint(site: string): DetectorHintRecord {
  return {
    url: [site],
    target: 'html',
    match: ['.example-dark-theme-selector'],
    noDarkTheme: false,
    systemTheme: false,
  };
}

/** Whether the text can stand above a fix: some read as a command there, or as the fix's end. */
export function isSitePattern(text: string): boolean {
  // When no fix is read, the comparison below is with undefined and fails.
  const [fix] = parseDynamicThemeFixes(`${text}\n\nINVERT\n`);
  return fix?.url[0] === text;
}

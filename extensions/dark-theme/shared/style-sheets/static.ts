/**
 * The static engine paints a page in a few fixed colours, through the selector lists that the
 * static-themes file gives for the site, and never looks at the page's own styles.
 */
import { applyColorMatrix, createFilterMatrix } from '../colors/matrix.ts';
import type { ThemeRecord } from '../settings.ts';
import { getSitesFixesFor } from '../site-fixes/lookup.ts';
import type { SiteFixesIndex } from '../site-fixes/lookup.ts';
import type { StaticThemeRecord, StaticThemeSelectorList } from '../site-fixes/records.ts';
import { parseStaticThemes } from '../site-fixes/vocabularies.ts';
import { createTextStyle } from './text-style.ts';

type Channels = readonly [number, number, number];
type ColorFamily = 'neutral' | 'red' | 'green' | 'blue';
/**
 * The key names are built from the family names, which lets `createFamilyRules` look up a family's
 * colours by a template string.
 */
type Palette = Record<`${ColorFamily}${'Bg' | 'Text'}` | 'fadeBg' | 'fadeText', Channels>;

const darkTheme: Palette = {
  neutralBg: [16, 20, 23],
  neutralText: [167, 158, 139],
  redBg: [64, 12, 32],
  redText: [247, 142, 102],
  greenBg: [32, 64, 48],
  greenText: [128, 204, 148],
  blueBg: [32, 48, 64],
  blueText: [128, 182, 204],
  fadeBg: [16, 20, 23],
  fadeText: [167, 158, 139],
};

const lightTheme: Palette = {
  neutralBg: [255, 242, 228],
  neutralText: [0, 0, 0],
  redBg: [255, 85, 170],
  redText: [140, 14, 48],
  greenBg: [192, 255, 170],
  greenText: [0, 128, 0],
  blueBg: [173, 215, 229],
  blueText: [28, 16, 171],
  fadeBg: [0, 0, 0],
  fadeText: [0, 0, 0],
};

const FADE_ALPHA = 0.5;

/** How far a state takes a colour towards its family's partner. */
const mx = {
  background: { hover: 0.075, active: 0.1 },
  text: { hover: 0.25, active: 0.5 },
  border: 0.5,
};

/**
 * These are mixed in as they stand, in dark and light themes alike; the sliders change only the
 * palette.
 */
const mixPartners: Record<ColorFamily, { background: Channels; text: Channels }> = {
  neutral: { background: [255, 255, 255], text: [255, 255, 255] },
  red: { background: [255, 0, 64], text: [255, 255, 0] },
  green: { background: [128, 255, 182], text: [182, 255, 224] },
  blue: { background: [0, 128, 255], text: [182, 224, 255] },
};

interface StaticRule {
  list: StaticThemeSelectorList;
  /** The rule holds in any of these states only. */
  states?: readonly string[];
  /**
   * Gives the declaration without "!important" and the semicolon, which `createRules` adds.
   */
  getDeclaration: (palette: Palette) => string;
}

/**
 * The order here is the order in the sheet. Every declaration is important, so between selectors
 * of equal specificity the later one wins: that is why a family's `:active` rule follows its
 * `:hover` rule. The list is built while the module loads, so `mx` and `mixPartners` must be
 * declared above it.
 */
const rules: StaticRule[] = [
  ...(['neutral', 'red', 'green', 'blue'] as const).flatMap(createFamilyRules),
  {
    list: 'fadeBg',
    getDeclaration: ({ fadeBg }) => `background-color: ${rgb(fadeBg, FADE_ALPHA)}`,
  },
  { list: 'fadeText', getDeclaration: ({ fadeText }) => `color: ${rgb(fadeText, FADE_ALPHA)}` },
  { list: 'transparentBg', getDeclaration: () => 'background-color: transparent' },
  { list: 'noImage', getDeclaration: () => 'background-image: none' },
  { list: 'invert', getDeclaration: () => 'filter: invert(100%) hue-rotate(180deg)' },
];

function createFamilyRules(family: ColorFamily): StaticRule[] {
  const partners = mixPartners[family];
  const bg = `${family}Bg` as const;
  const text = `${family}Text` as const;
  // The amount is fixed when the rules are built, the palette comes with each sheet. An amount of
  // 0 gives the palette's own colour.
  const background = (amount: number) => (palette: Palette) =>
    `background-color: ${rgb(mix(palette[bg], partners.background, amount))}`;
  const color = (amount: number) => (palette: Palette) =>
    `color: ${rgb(mix(palette[text], partners.text, amount))}`;
  const hover = [':hover'];
  const active = [':active', ':focus'];
  return [
    { list: bg, getDeclaration: background(0) },
    { list: `${bg}Active`, getDeclaration: background(0) },
    { list: `${bg}Active`, states: hover, getDeclaration: background(mx.background.hover) },
    { list: `${bg}Active`, states: active, getDeclaration: background(mx.background.active) },
    { list: text, getDeclaration: color(0) },
    { list: `${text}Active`, getDeclaration: color(0) },
    { list: `${text}Active`, states: hover, getDeclaration: color(mx.text.hover) },
    { list: `${text}Active`, states: active, getDeclaration: color(mx.text.active) },
    {
      list: `${family}Border`,
      // Halfway between the family's background and text: for dark neutral, red is (16 + 167) / 2
      // = 91.5, rounded to 92.
      getDeclaration: (palette) =>
        `border-color: ${rgb(mix(palette[bg], palette[text], mx.border))}`,
    },
  ];
}

/**
 * `t` runs from 0, all `color1`, to 1, all `color2`. With 0.075, 20 moves towards 255 as 18.5 +
 * 19.125 = 37.625, rounded to 38.
 */
function mix(color1: Channels, color2: Channels, t: number): Channels {
  const mixChannel = (index: 0 | 1 | 2) => Math.round(color1[index] * (1 - t) + color2[index] * t);
  return [mixChannel(0), mixChannel(1), mixChannel(2)];
}

function rgb(channels: Channels, alpha?: number): string {
  return alpha === undefined
    ? `rgb(${channels.join(', ')})`
    : `rgba(${[...channels, alpha].join(', ')})`;
}

/** Empty when the file has no common block. Frames get the same sheet as top documents. */
export function createStaticStylesheet(
  theme: ThemeRecord,
  url: string,
  _isTopFrame: boolean,
  staticThemesText: string,
  staticThemesIndex: SiteFixesIndex,
): string {
  const blocks = getSitesFixesFor(url, staticThemesText, staticThemesIndex, parseStaticThemes);
  const commonBlock = blocks.find((block) => block.url[0] === '*');
  // Only the first site block that the lookup returns is used, even when several match the URL.
  const siteBlock = blocks.find((block) => block.url[0] !== '*');
  if (!commonBlock) return '';

  const palette = createPalette(theme);
  const parts: string[] = [];
  // Without a site block this reads `undefined`, so the common rules go in. They come before the
  // site's, which therefore win at equal specificity.
  if (!siteBlock?.noCommon) {
    parts.push(createComment('Common theme'), ...createRules(commonBlock, palette));
  }
  if (siteBlock) {
    const title = `Theme for ${siteBlock.url.join(' ')}`;
    parts.push(createComment(title), ...createRules(siteBlock, palette));
  }
  if (theme.useFont || theme.textStroke > 0) {
    parts.push(createComment('Font'), createTextStyle(theme));
  }
  return parts.join('\n');
}

/** The colours as the theme's sliders change them; a light theme has a palette of its own. */
function createPalette(theme: ThemeRecord): Palette {
  // Mode 0 keeps the inversion out of the matrix, leaving just the sliders. The dark palette is
  // dark already, and inverting it would make it light.
  const matrix = createFilterMatrix({ ...theme, mode: 0 });
  const source = theme.mode === 1 ? darkTheme : lightTheme;
  const entries = Object.entries(source).map(([name, color]) => [
    name,
    applyColorMatrix(color, matrix),
  ]);
  return Object.fromEntries(entries) as Palette;
}

/** A pattern such as "site.test/*\/edit" would end the comment early. */
function createComment(text: string): string {
  return `/* ${text.replaceAll('*/', '* /')} */`;
}

function createRules(block: StaticThemeRecord, palette: Palette): string[] {
  return rules.flatMap(({ list, states = [''], getDeclaration }) => {
    // A block may lack a list or have it empty. Both give no rule, rather than a declaration
    // without a selector.
    const selectors = block[list] ?? [];
    if (selectors.length === 0) return [];
    // The state is added to each selector by itself: ".a" and ".b" with `:active` and `:focus`
    // become ".a:active, .a:focus" and ".b:active, .b:focus". Without states, the single empty
    // suffix leaves the selector as it is.
    const lines = selectors.map((selector) =>
      states.map((state) => `${selector}${state}`).join(', '),
    );
    return `${lines.join(',\n')} {\n    ${getDeclaration(palette)} !important;\n}`;
  });
}

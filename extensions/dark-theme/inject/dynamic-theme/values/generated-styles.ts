// The dynamic theme's own style sheets, apart from those that follow the page's.
import { hslToString } from '../../../shared/colors/format.ts';
import {
  modifyBackgroundColor,
  modifyBorderColor,
  modifyForegroundColor,
} from '../../../shared/colors/modify.ts';
import { parseToHSLWithCache } from '../../../shared/colors/parse.ts';
import { clamp } from '../../../shared/numbers.ts';
import { isCSSColorSchemePropSupported, isLayerRuleSupported } from '../../../shared/platform.ts';
import type { ThemeRecord } from '../../../shared/settings.ts';

export interface SelectionColors {
  backgroundColorSelection: string;
  foregroundColorSelection: string;
}

/** Their layout breaks when scrollbars have a colour. */
const hostsWithOddScrollbars = ['calendar.google.com'];

const white = { r: 255, g: 255, b: 255 };
const black = { r: 0, g: 0, b: 0 };

/** Repaints what the browser's built-in style paints light. */
export function getModifiedUserAgentStyle(
  theme: ThemeRecord,
  isIFrame: boolean,
  styleSystemControls: boolean,
): string {
  const background = modifyBackgroundColor(white, theme);
  const autofillBackground = modifyBackgroundColor({ r: 250, g: 255, b: 189 }, theme);
  const text = modifyForegroundColor(black, theme);
  const link = modifyForegroundColor({ r: 0, g: 64, b: 255 }, theme);
  const placeholder = modifyForegroundColor({ r: 169, g: 169, b: 169 }, theme);
  const border = modifyBorderColor({ r: 76, g: 76, b: 76 }, theme);
  const tableBorder = modifyBorderColor({ r: 128, g: 128, b: 128 }, theme);

  const rules: string[] = [];
  if (!isIFrame) rules.push(formatRule('html', `background-color: ${background} !important`));
  if (isCSSColorSchemePropSupported && theme.mode === 1) {
    rules.push(formatRule('html', 'color-scheme: dark !important'));
    rules.push(formatRule('iframe', 'color-scheme: dark !important'));
  }
  const filledBoxes = joinSelectors(
    // A frame without a background shows the page around it.
    isIFrame ? '' : 'html, body',
    styleSystemControls ? 'input, textarea, select, button, dialog' : '',
  );
  if (filledBoxes) rules.push(formatRule(filledBoxes, `background-color: ${background}`));
  const inkedBoxes = joinSelectors(
    'html, body',
    styleSystemControls ? 'input, textarea, select, button' : '',
  );
  rules.push(
    formatRule(inkedBoxes, `border-color: ${border}`, `color: ${text}`),
    formatRule('a', `color: ${link}`),
    formatRule('table', `border-color: ${tableBorder}`),
    formatRule('mark', `color: ${text}`),
    formatRule('::placeholder', `color: ${placeholder}`),
    formatRule(
      'input:-webkit-autofill,\ntextarea:-webkit-autofill,\nselect:-webkit-autofill',
      `background-color: ${autofillBackground} !important`,
      `color: ${text} !important`,
    ),
  );
  if (theme.scrollbarColor && !hostsWithOddScrollbars.includes(location.hostname)) {
    rules.push(getModifiedScrollbarStyle(theme));
  }
  if (theme.selectionColor) rules.push(getModifiedSelectionStyle(theme));

  // In a layer they give way to every rule of the page, as the built-in style does.
  if (isLayerRuleSupported) return ['@layer {', ...rules, '}'].join('\n');
  return rules.join('\n');
}

export function joinSelectors(...selectors: string[]): string {
  return selectors.filter(Boolean).join(', ');
}

/** A colour that can't be read counts as "auto". */
export function getSelectionColor(theme: ThemeRecord): SelectionColors {
  const custom = parseToHSLWithCache(theme.selectionColor);
  if (custom) {
    return {
      backgroundColorSelection: theme.selectionColor,
      foregroundColorSelection: custom.l < 0.5 ? '#FFF' : '#000',
    };
  }
  const colorful = { ...theme, grayscale: 0 };
  return {
    backgroundColorSelection: modifyBackgroundColor({ r: 0, g: 96, b: 212 }, colorful),
    foregroundColorSelection: modifyForegroundColor(white, colorful),
  };
}

export function getModifiedSelectionStyle(theme: ThemeRecord): string {
  const { backgroundColorSelection, foregroundColorSelection } = getSelectionColor(theme);
  return ['::selection', '::-moz-selection']
    .map((selector) =>
      formatRule(
        selector,
        `background-color: ${backgroundColorSelection} !important`,
        `color: ${foregroundColorSelection} !important`,
      ),
    )
    .join('\n');
}

/** A colour that can't be read counts as "auto". */
export function getModifiedScrollbarStyle(theme: ThemeRecord): string {
  const custom = parseToHSLWithCache(theme.scrollbarColor);
  const thumb = custom
    ? hslToString(custom)
    : modifyBackgroundColor({ r: 176, g: 176, b: 176 }, theme);
  const track = custom
    ? hslToString({ ...custom, l: clamp(custom.l - 0.4, 0, 1) })
    : modifyBackgroundColor({ r: 241, g: 241, b: 241 }, theme);
  return formatRule('*', `scrollbar-color: ${thumb} ${track}`);
}

/** Darkens the whole page at once, until its own styles are themed. */
export function getModifiedFallbackStyle(
  theme: ThemeRecord,
  { strict }: { strict: boolean },
): string {
  return [
    formatRule(
      strict ? 'html, body, body :not(iframe)' : 'html, body, body > :not(iframe)',
      `background-color: ${modifyBackgroundColor(white, theme)} !important`,
      `border-color: ${modifyBorderColor({ r: 64, g: 64, b: 64 }, theme)} !important`,
      `color: ${modifyForegroundColor(black, theme)} !important`,
    ),
    // Boxes of this grey keep it.
    formatRule(
      'div[style*="background-color: rgb(135, 135, 135)"]',
      'background-color: #878787 !important',
    ),
  ].join('\n');
}

/** Takes the grounds of a page in use away, and nothing that lies behind them, such as its pictures. */
export function getDarkGroundStyle(theme: ThemeRecord): string {
  return [
    // In a layer it wins over what the page marks as important, too.
    '@layer {',
    formatRule(
      '*, ::placeholder',
      'background-color: transparent !important',
      `border-color: ${modifyBorderColor({ r: 64, g: 64, b: 64 }, theme)} !important`,
      `color: ${modifyForegroundColor(black, theme)} !important`,
    ),
    formatRule('html, body', `background-color: ${modifyBackgroundColor(white, theme)} !important`),
    '}',
  ].join('\n');
}

function formatRule(selector: string, ...declarations: string[]): string {
  return [`${selector} {`, ...declarations.map((text) => `    ${text};`), '}'].join('\n');
}

// The style sheets of the two engines that turn a whole page dark by a filter, and then turn back
// what should keep its colours, such as photos.
import { applyColorMatrix, createFilterMatrix } from '../colors/matrix.ts';
import { compareChromeVersions, firefoxVersion } from '../platform.ts';
import type { ThemeRecord } from '../settings.ts';
import { getInversionFixesFor } from '../site-fixes/lookup.ts';
import type { SiteFixesIndex } from '../site-fixes/lookup.ts';
import type { InversionFixRecord } from '../site-fixes/records.ts';
import {
  FilterMode,
  getCSSFilterValue,
  getEmbeddedSVGFilterValue,
  getSVGFilterMatrixValue,
  getSVGReverseFilterMatrixValue,
  INVERSION,
} from './filter-values.ts';
import { createTextStyle } from './text-style.ts';

/** `url` is the frame's own. */
export function createCSSFilterStyleSheet(
  theme: ThemeRecord,
  url: string,
  isTopFrame: boolean,
  fixesText: string,
  fixesIndex: SiteFixesIndex,
): string {
  return cssFilterStyleSheetTemplate(
    'html',
    getCSSFilterValue(theme),
    INVERSION,
    theme,
    url,
    isTopFrame,
    fixesText,
    fixesIndex,
  );
}

/** `url` is the frame's own. */
export function createSVGFilterStylesheet(
  theme: ThemeRecord,
  url: string,
  isTopFrame: boolean,
  fixesText: string,
  fixesIndex: SiteFixesIndex,
): string {
  return cssFilterStyleSheetTemplate(
    'body',
    getEmbeddedSVGFilterValue(getSVGFilterMatrixValue(theme)),
    getEmbeddedSVGFilterValue(getSVGReverseFilterMatrixValue()),
    theme,
    url,
    isTopFrame,
    fixesText,
    fixesIndex,
  );
}

type FilterRoot = 'html' | 'body';

function cssFilterStyleSheetTemplate(
  filterRoot: FilterRoot,
  filterValue: string | null,
  reverseFilterValue: string,
  theme: ThemeRecord,
  url: string,
  isTopFrame: boolean,
  fixesText: string,
  fixesIndex: SiteFixesIndex,
): string {
  const fix = getInversionFixesFor(url, fixesText, fixesIndex);
  const isDark = theme.mode === FilterMode.dark;
  const sections: string[] = [];
  const addSection = (name: string, rules: string[]): void => {
    sections.push([`/* ${name} */`, ...rules].join('\n'));
  };

  if (filterValue && isTopFrame) {
    addSection('Leading rule', createLeadingRules(filterRoot, filterValue));
  }
  if (isDark) addSection('Reverse rule', createReverseRule(reverseFilterValue, fix));
  if (theme.useFont || theme.textStroke > 0) addSection('Font', [createTextStyle(theme)]);
  const fullScreenRules = fullScreenSelectors.map(createFullScreenRule);
  // For what fills the screen from inside a frame, the page turns back the frame.
  if (isDark && isTopFrame && isWholePageFiltered(filterRoot)) {
    fullScreenRules.push(
      createFilterRule(':root:not(:fullscreen) :fullscreen', reverseFilterValue),
    );
  }
  addSection('Full screen', fullScreenRules);
  if (isTopFrame) addSection('Page background', createPageBackgroundRules(filterRoot, theme));
  if (fix.css && isDark) addSection('Custom rules', [fix.css]);

  return ['@media screen {', ...sections, '}'].join('\n\n');
}

function createLeadingRules(filterRoot: FilterRoot, filterValue: string): string[] {
  const rules = [createFilterRule(filterRoot, filterValue)];
  // These are drawn above the page, out of reach of the body's filter.
  if (filterRoot === 'body') {
    rules.push(createFilterRule('dialog:modal, :popover-open', filterValue));
  }
  return rules;
}

function createReverseRule(
  reverseFilterValue: string,
  { invert, noinvert, removebg }: Required<InversionFixRecord>,
): string[] {
  const rules: string[] = [];
  if (invert.length > 0) rules.push(createFilterRule(joinSelectors(invert), reverseFilterValue));
  if (noinvert.length > 0) rules.push(createFilterRule(joinSelectors(noinvert), 'none'));
  if (removebg.length > 0) {
    rules.push(createRule(joinSelectors(removebg), ['background: white !important;']));
  }
  return rules;
}

function joinSelectors(selectors: string[]): string {
  return selectors.map((selector) => selector.replace(/,$/, '')).join(',\n');
}

const fullScreenSelectors = [':-webkit-full-screen', ':-moz-full-screen', ':fullscreen'];

/** What fills the screen is shown in its own colours, so nothing inside it is turned back. */
function createFullScreenRule(selector: string): string {
  return createFilterRule(`${selector}, ${selector} *`, 'none');
}

/** White, which the filter turns into the theme's ground; where it doesn't reach, that ground itself. */
function createPageBackgroundRules(filterRoot: FilterRoot, theme: ThemeRecord): string[] {
  const isReached =
    isWholePageFiltered(filterRoot) || (filterRoot === 'html' && theme.mode === FilterMode.light);
  const white = [255, 255, 255] as const;
  const color = isReached ? white : applyColorMatrix(white, createFilterMatrix(theme));
  return [
    createRule('html', [`background: rgb(${color.join(',')}) !important;`]),
    // The body now paints its own background, which would hide what the page places behind it.
    createRule('body', ['isolation: isolate !important;']),
  ];
}

/** With its background and all that is drawn above it, also what fills the screen. */
function isWholePageFiltered(filterRoot: FilterRoot): boolean {
  return filterRoot === 'html' && hasFirefoxNewRootBehavior();
}

/** Since this version the root's filter takes in the page's background. */
function hasFirefoxNewRootBehavior(): boolean {
  return compareChromeVersions(firefoxVersion, '102.0') >= 0;
}

function createFilterRule(selector: string, value: string): string {
  return createRule(selector, [
    `-webkit-filter: ${value} !important;`,
    `filter: ${value} !important;`,
  ]);
}

function createRule(selector: string, declarations: string[]): string {
  return [`${selector} {`, ...declarations.map((declaration) => `  ${declaration}`), '}'].join(
    '\n',
  );
}

import { clamp } from '../../shared/numbers.ts';
import type { ThemeRecord } from '../../shared/settings.ts';
import { FilterMode, getCSSFilterValue } from '../../shared/style-sheets/filter-values.ts';
import { OWN_LAYER } from '../dynamic-theme/marks.ts';
import type { FilterSelectors } from './filter-selectors.ts';

const NEUTRAL_TEXT = 'color: var(--noctilumen-neutral-text)';

/** Gives the rules that invert or dim what the theme can't recolour. */
export function getInversionStyle(
  theme: ThemeRecord,
  fixSelectors: readonly string[],
  { invert, none, dim }: FilterSelectors,
): string {
  const isDark = theme.mode === FilterMode.dark;
  const rules: string[] = [];

  function addRule(selectors: Iterable<string>, ...declarations: string[]): void {
    const selectorText = [...selectors].join(', ');
    if (!selectorText) return;
    const lines = declarations.map((declaration) => `    ${declaration} !important;`);
    rules.push([`${selectorText} {`, ...lines, '}'].join('\n'));
  }

  if (fixSelectors.length > 0 || invert.size > 0) {
    const contrast = isDark ? clamp(theme.contrast - 10, 0, 100) : theme.contrast;
    const filter = getCSSFilterValue({ ...theme, contrast });
    if (filter) addRule([...fixSelectors, ...invert], `filter: ${filter}`);
    if (isDark) {
      // What stands in an inverted element has its own colours already.
      addRule(invert, 'color: black');
      addRule(getChildren(invert), 'filter: invert(100%) hue-rotate(180deg)');
      const heirs = getChildren(invert).map((selector) => `${selector}:not(a)`);
      // It gives way to every colour that the page sets, in attributes too.
      if (heirs.length > 0) {
        rules.push(`@layer ${OWN_LAYER} { :where(${heirs.join(', ')}) { ${NEUTRAL_TEXT}; } }`);
      }
      addRule(none, 'filter: none', NEUTRAL_TEXT);
      addRule(getChildren(none), 'filter: none');
      if (filter && none.size > 0 && invert.size > 0) {
        // Each parent with each child would make a text of megabytes on pages with many icons.
        addRule([`${matchAny(none)} > ${matchAny(invert)}`], `filter: ${filter}`);
      }
    }
  }

  const dimmedTheme = {
    ...theme,
    brightness: clamp(theme.brightness - 10, 5, 200),
    sepia: clamp(theme.sepia + 10, 0, 100),
  };
  addRule(dim, `filter: ${getCSSFilterValue(dimmedTheme)}`);
  return rules.join('\n');
}

/** Pseudo-elements have none, and asking for them would make the whole rule invalid. */
function getChildren(selectors: Iterable<string>): string[] {
  return [...selectors]
    .filter((selector) => !selector.includes('::'))
    .map((selector) => `${selector} > *`);
}

function matchAny(selectors: Iterable<string>): string {
  return `:is(${[...selectors].join(', ')})`;
}

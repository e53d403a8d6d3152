/*
 * Checks which selectors a set keeps as more are added, and which rules the style builder makes
 * from such sets in dark and light mode. The two groups are independent: the second fills its sets
 * by hand, so no selector there has passed through the coverage check.
 */
import { describe, expect, test } from 'vitest';
import { DEFAULT_THEME } from '../../shared/settings.ts';
import { addFilterSelector, createFilterSelectors } from './filter-selectors.ts';
import { getInversionStyle } from './inversion-rules.ts';

describe('filter selectors', () => {
  test.each([
    { added: ['.a .b, .a', '.a'], kept: ['.a'] },
    { added: ['.a', '.a:hover', '.a>b', '.a  i', '.a[b]'], kept: ['.a'] },
    {
      added: ['.a', '.a + b', '.a ~ b', '.a+b', '.ab'],
      kept: ['.a', '.a + b', '.a ~ b', '.a+b', '.ab'],
    },
    { added: ['.b:hover', '.b'], kept: ['.b'] },
    { added: [':is(.a, .b) i'], kept: [':is(.a, .b) i'] },
    { added: [':host, .a'], kept: ['.a'] },
  ])('$added leave $kept', ({ added, kept }) => {
    // All texts of a case go into one set in turn, so their order matters: `.b` comes after
    // `.b:hover` and takes its place.
    const selectors = new Set<string>();
    added.forEach((selector) => addFilterSelector(selectors, selector));
    expect([...selectors]).toEqual(kept);
  });

  test('a selector that is covered changes nothing', () => {
    expect(addFilterSelector(new Set(['.a']), '.a .b')).toBe(false);
  });
});

describe('inversion style', () => {
  const selectors = {
    ...createFilterSelectors(),
    invert: new Set(['.icon', '.x::before']),
    dim: new Set(['.sun']),
  };

  test('inverts in dark mode, and back inside', () => {
    const css = getInversionStyle(DEFAULT_THEME, ['.logo'], {
      ...selectors,
      none: new Set(['.x']),
    });
    // Only lines that aren't indented count, each up to its last opening brace, which checks the
    // order of the rules as well. `.x::before` has no line with `> *`, as pseudo-elements are left
    // out there.
    expect(css.match(/^\S.*(?= {)/gm)).toEqual([
      '.logo, .icon, .x::before',
      '.icon, .x::before',
      '.icon > *',
      '@layer noctilumen { :where(.icon > *:not(a))',
      '.x',
      '.x > *',
      ':is(.x) > :is(.icon, .x::before)',
      '.sun',
    ]);
    expect(css).toContain('filter: invert(100%) hue-rotate(180deg) contrast(90%) !important;');
  });

  test('only dims in a light theme that changes nothing else', () => {
    // Without dark mode the filter for `.logo` and `.icon` comes out empty, so their rule is
    // dropped.
    const css = getInversionStyle({ ...DEFAULT_THEME, mode: 0 }, ['.logo'], selectors);
    expect(css).toBe('.sun {\n    filter: brightness(90%) sepia(10%) !important;\n}');
  });
});

/*
 * Checks that saving a style sheet finds the site's theme by its addresses in the present list,
 * not by the record held since editing began.
 */
import { expect, test } from 'vitest';
import { DEFAULT_THEME } from '../../shared/settings.ts';
import { putStylesheet } from './edited-theme.ts';

const themeFor = (site: string, changes = {}) => ({
  url: [site],
  theme: { ...DEFAULT_THEME, ...changes },
});

test('a style sheet goes to its site, whatever has changed meanwhile', () => {
  const edited = themeFor('a.com');
  const others = [themeFor('b.com')];
  expect(putStylesheet([...others, themeFor('a.com', { sepia: 5 })], edited, 'css')).toEqual([
    ...others,
    themeFor('a.com', { sepia: 5, stylesheet: 'css' }),
  ]);
  // With a.com gone, the edited record itself is added at the end.
  expect(putStylesheet(others, edited, 'css')).toEqual([
    ...others,
    themeFor('a.com', { stylesheet: 'css' }),
  ]);
});

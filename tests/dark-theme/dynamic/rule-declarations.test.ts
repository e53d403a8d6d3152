/*
 * Compares two readings of the same shorthands: the declarations that readRule takes from a rule's
 * text, and the values that the browser itself gives for these properties. The browser is thus the
 * reference, and no expected values are written down. Everything is read in one call inside the
 * page, and the comparison follows outside it.
 */
import { expect, test } from 'vitest';
import { loadModule, openPage } from '../../harness/index.ts';

declare const module: typeof import('../../../extensions/dark-theme/inject/dynamic-theme/source/rule-declarations.ts');

test('reads from the text of a shorthand what the browser takes from it', async () => {
  // A new text needs no expected value beside it, but readRule has to find at least one
  // declaration in it.
  const declarations = [
    'background: white',
    'background: rgba(0, 0, 0, 0.5)',
    'background: none',
    'background: 0 0',
    'background: transparent',
    'background: inherit',
    'background: canvas',
    'background: #fff no-repeat center / cover',
    'background: url(a.png) white',
    'border: 0',
    'border: none',
    'border: 1px solid #ccc',
    'border: solid transparent',
    'border: thin currentColor',
    'border: 1px solid LinkText',
    'border-top: inherit',
    'border-color: red',
    'border-color: red blue',
    'border-inline-start: medium dashed lab(50% 0 0)',
    'border-block-color: rgb(1 2 3) white',
    'outline: auto',
    'outline: thick double Highlight',
    'column-rule: 1px solid red',
    'list-style: none',
    'list-style: inside square',
    'list-style: url(a.png)',
    'text-decoration: none',
    'text-decoration: underline',
    'text-decoration: underline wavy red',
    'text-emphasis: filled red',
    '-webkit-text-stroke: 1px red',
  ];
  const page = await openPage('untouched.example');
  await loadModule(page, 'extensions/dark-theme/inject/dynamic-theme/source/rule-declarations.ts');
  const readings = await page.evaluate((texts) => {
    const sheet = new CSSStyleSheet();
    // One rule for each text, in the same order, so the index of a reading leads back to its text.
    // A declaration that the browser rejects leaves an empty rule and does not shift the others.
    sheet.replaceSync(texts.map((text) => `a { ${text} }`).join('\n'));
    // Rules cannot leave the page, so plain objects with both values are returned.
    return ([...sheet.cssRules] as CSSStyleRule[]).map((rule) =>
      module.readRule(rule, rule.cssText).declarations.map(({ property, value }) => ({
        property,
        value,
        expected: rule.style.getPropertyValue(property),
      })),
    );
  }, declarations);
  for (const [i, text] of declarations.entries()) {
    // Without this an empty reading would pass, since the loop below would have nothing to
    // compare.
    expect(readings[i], text).not.toEqual([]);
    for (const { property, value, expected } of readings[i]!) {
      // Only what readRule returned is compared. A property that it leaves out goes unnoticed as
      // long as it returns another.
      expect(value, `${property} of ${text}`).toBe(expected);
    }
  }
});

// Large sheets that others wrote must mean the same to the browser after they are laid out afresh.
import { readFile } from 'node:fs/promises';
import { createRequire } from 'node:module';
import { expect, test } from 'vitest';
import { formatCSS } from '../../extensions/dark-theme/shared/css-text.ts';
import { openPage } from '../harness/index.ts';

const { resolve } = createRequire(import.meta.url);

test.each([
  'bootstrap/dist/css/bootstrap.css',
  'bootstrap/dist/css/bootstrap.min.css',
  'bulma/css/bulma.css',
  'bulma/css/bulma.min.css',
])('%s keeps its rules', async (file) => {
  const css = await readFile(resolve(file), 'utf8');
  const page = await openPage('about:blank');
  const [original = [], formatted = []] = await page.evaluate(
    (sheets) => {
      const list = (rules: CSSRuleList): string[] =>
        Array.from(rules).flatMap((rule) => {
          const name = rule.cssText.slice(0, rule.cssText.indexOf('{'));
          // Style rules can have a `cssRules` list too, for nesting, so the length decides whether
          // a rule counts as a group.
          const nested = 'cssRules' in rule ? list(rule.cssRules as CSSRuleList) : [];
          if (nested.length > 0) return [name, ...nested];
          if (!('style' in rule)) return [];
          // Iterating a declaration gives the names of the properties that the browser accepted.
          // They are sorted because their order within a rule is not compared.
          const properties = Array.from(rule.style as CSSStyleDeclaration).sort();
          // A rule without properties is left out, so it makes no difference whether the formatter
          // keeps empty rules.
          return properties.length > 0 ? [`${name}{${properties.join()}}`] : [];
        });
      return sheets.map((text) => {
        const sheet = new CSSStyleSheet();
        sheet.replaceSync(text);
        return list(sheet.cssRules);
      });
    },
    [css, formatCSS(css)],
  );
  // Guards the comparison below: two empty lists would be equal as well.
  expect(original.length).toBeGreaterThan(1000);
  expect(formatted).toEqual(original);
});

/*
 * Tests how the rules of a sheet are turned into themed ones, in three ways. The table checks in a
 * themed page that conditions, layers, scopes and resets keep their effect. The other two tests
 * drive the passes by hand through sheet-passes.ts: one compares a modifier that has seen a series
 * of changes with a new one, and the other waits for changes that a pass may not notice at once.
 */
import { expect, test } from 'vitest';
import { loadModule, openPage, styleOf } from '../../harness/index.ts';
import { openThemedPage, theme, themed } from './themed-page.ts';

declare const module: typeof import('./sheet-passes.ts');

/**
 * Expected where the white rule applies and wins.
 */
const white = themed('background', 'white');
/**
 * The computed value of a background that nothing has set, expected where the rule does not apply
 * or is reset.
 */
const none = 'rgba(0, 0, 0, 0)';

// The paragraph has both classes, `a` and `b`. The pairs differ in one condition: the body is 9px
// wide, so `width < 10px` holds and `width > 10px` does not. A scope's limit is itself outside the
// scope, so `to (p)` excludes the paragraph. Layer b is named after a and wins, although the red
// rule of a stands later in the text.
test.each([
  { css: '@media screen { p { background: white } }', background: white },
  { css: '@media print { p { background: white } }', background: none },
  { css: '@media (min-width: 99999px) { p { background: white } }', background: none },
  { css: '@supports (color: red) { p { background: white } }', background: white },
  { css: '@supports (color: 3px) { p { background: white } }', background: none },
  {
    css: 'body { container: a / size; width: 9px } @container a (width < 10px) { p { background: white } }',
    background: white,
  },
  {
    css: 'body { container: a / size; width: 9px } @container a (width > 10px) { p { background: white } }',
    background: none,
  },
  { css: '@scope (body) to (div) { p { background: white } }', background: white },
  { css: '@scope (body) to (p) { p { background: white } }', background: none },
  {
    css: '@layer a, b; @layer b { p { background: white } } @layer a { p { background: red } }',
    background: white,
  },
  { css: 'body { & p { background: white } }', background: white },
  { css: 'p { background: red; & b { color: red } background: white }', background: white },
  { css: 'p { @media screen { background: white } }', background: white },
  {
    css: '@namespace s "http://www.w3.org/2000/svg"; s|a { color: red } p { background: white }',
    background: white,
  },
  { css: 'p { all: revert; background: white }', background: white },
  { css: '.a { background: white } .b { all: revert }', background: none },
  { css: '.a { background: white } .b { all: unset; color: red }', background: none },
  { css: 'p { --image: url("a;b}c"); background: white }', background: white },
  { css: 'p { background: white; background-position: 0 0; }', background: white },
])('themes "$css"', async ({ css, background }) => {
  const page = await openThemedPage(css, '<p class="a b">text</p>');
  // Read once and without polling, so the theme has to be in place when openThemedPage returns.
  expect(await styleOf(page, 'p', 'background-color')).toBe(background);
});

// One modifier goes through all the steps and may keep what it knows from earlier passes. After
// each step a new one, which knows nothing, gives the text to compare with.
test('a pass after any change writes what a first pass would', async () => {
  const page = await openPage('about:blank');
  await loadModule(page, 'tests/dark-theme/dynamic/sheet-passes.ts');
  const differences = await page.evaluate(async (settings) => {
    // The two equal `.c` rules cannot be told apart by their text, so a pass has to cope with
    // duplicates.
    const style = module.addStyle(`
      @media screen { .a { color: red } .b { color: red } }
      .c { color: red }
      .c { color: red }
      @media screen { .d { color: red; & .e { color: red } } }`);
    const passes = module.createPasses(style, settings);
    passes.runPass();

    // Asked for anew each time, because new text gives the element another sheet object.
    const sheet = (): CSSStyleSheet => style.sheet!;
    // Indexes count from the state that the steps before have left. After `.first` is inserted,
    // the first media group is at 1; once `.first` is deleted, it is at 0 again.
    const group = (index: number) => sheet().cssRules[index] as CSSMediaRule;
    const rule = (index: number) => sheet().cssRules[index] as CSSStyleRule;
    // The order matters, since each step builds on the last. The steps with `.bar` change a height
    // in one rule while the background stands in another, so the result for an unchanged rule may
    // differ. `textContent +=` starts from the original text, which inserted rules never enter,
    // and so discards the changes made through the sheet.
    const steps: Array<() => unknown> = [
      () => sheet().insertRule('.last { color: red }', sheet().cssRules.length),
      () => sheet().insertRule('.first { color: red }'),
      () => group(1).insertRule('.inner { color: red }', 1),
      () => group(1).deleteRule(0),
      () => sheet().insertRule('@media screen { .joined { color: red } }', 2),
      () => sheet().insertRule('.between { color: red }', 2),
      () => sheet().deleteRule(0),
      () => (rule(1).style.color = 'blue'),
      () => (rule(1).selectorText = '.renamed'),
      () => (group(0).media.mediaText = 'screen and (color)'),
      () => sheet().insertRule('.a .bar { background: white }'),
      () => sheet().insertRule('.bar { height: 2px }'),
      () => (rule(0).style.height = '40px'),
      () => (rule(0).style.height = '2px'),
      () => sheet().deleteRule(0),
      () => (style.textContent += '.more { color: red } .none { margin: 0 }'),
      () => (style.textContent = '.a, .b { background: white } .a { height: 2px }'),
      () => (style.textContent = '.a, .b { background: white } .b { height: 2px }'),
      () => (style.textContent = ''),
    ];
    // Differences are collected, so one run shows each step that fails. The step's source serves
    // as its name.
    const differences = [];
    for (const step of steps) {
      step();
      passes.runPass();
      const written = passes.getWrittenText();
      // Works on the same style element but has its own modifier and its own target.
      const firstPass = module.createPasses(style, settings);
      firstPass.runPass();
      const expected = firstPass.getWrittenText();
      // Takes the comparison's output out of the document before the next step.
      firstPass.remove();
      if (written !== expected) differences.push({ step: step.toString(), written, expected });
      // A sheet is read once in a task.
      await Promise.resolve();
    }
    return differences;
  }, theme);
  expect(differences).toEqual([]);
});

// Two sheets get their first pass, and further changes follow in a later task. The first is then
// replaced by new text, and its earlier rules must not come back. The second gets a changed
// declaration and a new rule, and both have to show in the end.
test('a sheet at rest is searched for hidden changes, but not one that is gone', async () => {
  const page = await openPage('about:blank');
  await loadModule(page, 'tests/dark-theme/dynamic/sheet-passes.ts');
  // A handle keeps the result in the page, because a function cannot be passed out of it.
  const getWritten = await page.evaluateHandle((settings) => {
    const [replaced, changed] = ['i { color: inherit }', 'p { color: inherit }'].map((css) => {
      const style = module.addStyle(css);
      const passes = module.createPasses(style, settings);
      passes.runPass();
      return { style, passes };
    });
    return new Promise((resolve) => {
      // Moves the changes into another task, since a sheet is read once in a task.
      setTimeout(() => {
        // Gives the old sheet a change and a pass before the new text replaces it, so there is
        // something that could be written too late.
        replaced!.style.sheet!.insertRule('b { color: inherit }');
        replaced!.passes.runPass();
        replaced!.style.textContent = 'u { color: inherit }';
        replaced!.passes.runPass();

        // `inherit` and `currentcolor` mean the same for `color`, so the text has to be compared
        // and not the look.
        (changed!.style.sheet!.cssRules[0] as CSSStyleRule).style.color = 'currentcolor';
        // Inserted at 0 by default, which is why `b` comes before `p` in the expected text.
        changed!.style.sheet!.insertRule('b { color: inherit }');
        changed!.passes.runPass();
        resolve(() => [replaced, changed].map((style) => style!.passes.getWrittenText()));
      });
    });
  }, theme);
  // Polled, because the changed declaration may be found only after the last pass shown here.
  await expect
    .poll(() => page.evaluate((get) => (get as () => string[])(), getWritten))
    .toEqual(['u { color: inherit; }', 'b { color: inherit; }\np { color: currentcolor; }']);
});

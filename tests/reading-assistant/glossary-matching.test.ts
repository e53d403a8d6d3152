/*
 * Checks, in a blank page with the real modules, how glossary terms are taken out of a text before
 * it is sent and put back afterwards. Rules are first prepared, then matched against a paragraph,
 * which yields a copy with placeholders. The manager that gave out the placeholders is the one
 * that can restore them, so it goes through both steps. Small capitals, which are made plain by a
 * module of their own, are checked at the end.
 */
import type { Page } from 'puppeteer-core';
import { beforeEach, expect, test } from 'vitest';
import { answer, loadModule, openPage } from '../harness/index.ts';
import { addValueStore } from './value-store.ts';

type Matching =
  typeof import('../../extensions/reading-assistant/translation/glossary/glossary-matching.ts');
type Plan =
  typeof import('../../extensions/reading-assistant/translation/glossary/execution-plan.ts');
type Placeholders = typeof import('../../extensions/reading-assistant/translation/placeholders.ts');

declare let module: unknown;
declare let matching: Matching;
declare let plan: Plan;
declare let placeholders: Placeholders;

const folder = 'extensions/reading-assistant/translation';
let page: Page;

// loadModule leaves its result under the same name each time, so a module is copied to a name of
// its own before the next one replaces it. The value store is there before any of them runs.
beforeEach(async () => {
  answer('blank.example/', { body: '<!doctype html>' });
  page = await openPage('blank.example');
  await addValueStore(page);
  await loadModule(page, `${folder}/glossary/glossary-matching.ts`);
  // Object.assign returns the window, which cannot be sent out of the page; void drops it.
  await page.evaluate(() => void Object.assign(window, { matching: module }));
  await loadModule(page, `${folder}/glossary/execution-plan.ts`);
  await page.evaluate(() => void Object.assign(window, { plan: module }));
  await loadModule(page, `${folder}/placeholders.ts`);
  await page.evaluate(() => void Object.assign(window, { placeholders: module }));
});

/** [type, expression or words, replacement] */
type Term = ['term' | 'forbidden' | 'regex', string | string[], string?];

/** What the service is sent ("#" for a placeholder), and what comes of it when it changes nothing. */
function protectAndRestore(html: string, terms: Term[]) {
  // The rules are put together inside the page because a RegExp does not survive the way there. A
  // string becomes a regular expression for running text, a list of words becomes parts that may
  // stand in different elements and in any order.
  return page.evaluate(
    (unitHTML, glossary) => {
      const rules = glossary.map(([type, match, replacement = '']) => ({
        type,
        replacement,
        originalTerm: match,
        ...(typeof match === 'string'
          ? { matchStrategy: 'regex', regex: new RegExp(match, 'g') }
          : { matchStrategy: 'dom', parts: match.map((word) => [word]), isUnordered: true }),
      }));
      const prepared = plan.prepareRules(rules as Parameters<Plan['prepareRules']>[0]);

      // The markup is compared afterwards to make sure that matching worked on a copy. The digits
      // of a placeholder are not fixed, so the whole of it is shown as "#".
      const unit = new DOMParser().parseFromString(unitHTML, 'text/html').body;
      const manager = new placeholders.PlaceholderManager();
      const copy = matching._preprocessParagraph(unit, prepared, manager);
      return {
        isUntouched: unit.innerHTML === unitHTML,
        sent: copy.innerHTML.replace(/ytr_\d{5}/g, '#'),
        restored: manager.restore(copy.innerHTML),
      };
    },
    html,
    terms,
  );
}

/**
 * The dot parts the replacement as the space parts the name, so the two halves can go back into
 * the elements of the two words.
 */
const harry: Term = ['term', ['Harry', 'Potter'], '哈利·波特'];

// "Dear <em>Harry</em> Potter!" is sent with one placeholder for both words, and 哈利 returns to the
// <em>. 救世主 has no dot to part it at, so the italics are lost. A <br> or the end of a <p> between
// the words prevents a match. In the last case "x*" matches nothing but empty places and takes
// none, "two" goes to its term as one piece, and "\\w" takes single characters: three for "one"
// and five for "12345".
test.each<{ html: string; terms: Term[]; sent: string; restored: string }>([
  {
    html: 'Dear <em>Harry</em> Potter!',
    terms: [harry],
    sent: 'Dear #!',
    restored: 'Dear <em>哈利</em>·波特!',
  },
  {
    html: '<b>Oh Harry</b> <i class="x">Potter, no</i>',
    terms: [harry],
    sent: '<b>Oh </b>#<i class="x">, no</i>',
    restored: '<b>Oh </b><b>哈利</b>·<i class="x">波特</i><i class="x">, no</i>',
  },
  {
    html: '<em>Harry Potter</em> and Harry Potter',
    terms: [harry],
    sent: '<em>#</em> and #',
    restored: '<em>哈利·波特</em> and 哈利·波特',
  },
  {
    html: '<i>Harry</i> <b>Potter</b>, Harry Potter',
    terms: [harry],
    sent: '#, #',
    restored: '<i>哈利</i>·<b>波特</b>, 哈利·波特',
  },
  {
    html: '<i>Harry</i> Potter',
    terms: [['term', ['Harry', 'Potter'], '救世主']],
    sent: '#',
    restored: '救世主',
  },
  {
    html: 'Harry<br>Potter',
    terms: [harry],
    sent: 'Harry<br>Potter',
    restored: 'Harry<br>Potter',
  },
  {
    html: '<p>Harry</p>Potter',
    terms: [harry],
    sent: '<p>Harry</p>Potter',
    restored: '<p>Harry</p>Potter',
  },
  {
    html: 'Tom &amp; <b>Jerry</b>',
    terms: [
      ['forbidden', ['Jerry']],
      ['forbidden', 'Tom &'],
    ],
    sent: '# <b>#</b>',
    restored: 'Tom &amp; <b>Jerry</b>',
  },
  {
    html: 'Mr Smith, Smith',
    terms: [['regex', '(?<=Mr )(Sm)ith', '$1.']],
    sent: 'Mr #, Smith',
    restored: 'Mr Sm., Smith',
  },
  {
    html: 'one two 12345',
    terms: [
      ['regex', 'x*', '-'],
      ['term', 'two', '<b>2</b>'],
      ['regex', '\\w', '$&$&'],
    ],
    sent: '### # #####',
    restored: 'oonnee &lt;b&gt;2&lt;/b&gt; 1122334455',
  },
])('sends "$sent" for "$html"', async ({ html, terms, sent, restored }) => {
  expect(await protectAndRestore(html, terms)).toEqual({ isUntouched: true, sent, restored });
});

test('of terms with the same importance, the one that stands first has the place', async () => {
  const restored = await page.evaluate(() => {
    const makeRule = (originalTerm: string, replacement: string) => ({
      type: 'term',
      matchStrategy: 'regex',
      regex: new RegExp(`\\b${originalTerm}\\b`, 'gi'),
      originalTerm,
      replacement,
    });
    // In "b a B a" the first rule takes "a B" from the middle, which leaves "b" to 乙 and the last
    // "a" to 甲. Were the rule for "A" served first, 丙 could not appear.
    const rules = [makeRule('A B', '丙'), makeRule('A', '甲'), makeRule('B', '乙')];
    const prepared = plan.prepareRules(rules as Parameters<Plan['prepareRules']>[0]);
    const unit = document.createElement('p');
    unit.textContent = 'b a B a';
    const manager = new placeholders.PlaceholderManager();
    return manager.restore(matching._preprocessParagraph(unit, prepared, manager).innerHTML);
  });
  expect(restored).toBe('乙 丙 甲');
});

test('writes small capitals as plain ones', async () => {
  await loadModule(page, `${folder}/text-normalizer.ts`);
  const text = await page.evaluate(() => {
    const unit = document.createElement('p');
    unit.append('ᴛʜᴇ ', document.createElement('b'));
    unit.lastElementChild!.textContent = 'ᴇɴᴅ, x';
    const { TextNormalizer } =
      module as typeof import('../../extensions/reading-assistant/translation/text-normalizer.ts');
    // Changes the given node itself, down into the <b>, and leaves ordinary letters as they are.
    TextNormalizer.normalizeNode(unit);
    return unit.innerHTML;
  });
  expect(text).toBe('THE <b>END, x</b>');
});

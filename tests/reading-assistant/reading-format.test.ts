/*
 * Checks in a real browser how texts are parted into lines, indented, scaled and shown with or
 * without their originals. Some tests go through the settings and chapters of the running
 * extension, while others load the functions into a bare page with openText and call them through
 * module. Results are mostly read from the layout, as rectangles, computed styles or innerText, so
 * the markup and the styles both have to be right.
 */
import type { Page } from 'puppeteer-core';
import { beforeEach, expect, test } from 'vitest';
import { answer, loadModule, openPage, styleOf } from '../harness/index.ts';
import { replaceStorage } from './extension-storage.ts';
import { getBox, inLayer, optionsOf, tapOn } from './panel-page.ts';
import { choose, openSettings } from './settings-page.ts';
import { openChapter } from './translated-page.ts';
import { addValueStore } from './value-store.ts';

declare const module: typeof import('./reading-format-module.ts');

const work = 'https://archiveofourown.org/works/1002';

beforeEach(() => replaceStorage());

test('a reader makes a format, names it and deletes it', async () => {
  const page = await openSettings({ ao3_glossary_last_action: 'formatting' }, work);
  // The chapter's font size is divided by that of the work around it, so the site's own size does
  // not matter: 18px within 15px gives 1.2, and no format gives 1. Number.parseFloat drops the px
  // and ignores the index that map passes along.
  const getScale = async (shown = page) => {
    const sizes = ['#chapters', '#workskin'].map((part) => styleOf(shown, part, 'font-size'));
    const [text = 0, work = 0] = (await Promise.all(sizes)).map(Number.parseFloat);
    return Number((text / work).toFixed(2));
  };
  await choose(page, '#setting-fmt-profile', 'create_new');
  await tapOn(page, '#fmt-profile-rename-input');
  await page.waitForSelector(inLayer('#fmt-profile-rename-input:focus'), { visible: true });
  // The caret goes behind the name already in the field, so that the typed text extends it.
  await page.keyboard.press('End');
  // A name inserted as markup would lose its tag, so the list of options below would no longer
  // show it.
  await page.keyboard.type(' <b>');
  // Leaving the field saves it.
  await choose(page, '#setting-fmt-property', 'fontSize');
  expect(await optionsOf(page, '#setting-fmt-profile')).toEqual(['默认', '方案 1 <b>', '新建方案']);
  await choose(page, '#fmt-value-select', '120');
  expect(await getScale()).toBe(1.2);

  // This page meets the format while loading. It stays open so that the deletion below has to
  // reach a page that is not reloaded.
  const other = await openPage(work);
  await getBox(other, '#ao3-trans-fab');
  expect(await getScale(other)).toBe(1.2);
  await page.bringToFront();

  await choose(page, '#setting-fmt-property', 'deleteProfile');
  await tapOn(page, '#ao3-custom-confirm-modal button:last-of-type');
  await expect.poll(() => getScale()).toBe(1);
  expect(await optionsOf(page, '#setting-fmt-profile')).toEqual(['默认', '新建方案']);
  await other.bringToFront();
  await expect.poll(() => getScale(other)).toBe(1);
});

/** A page with the assistant's marks, styles and formats, but without its interface. */
async function openText(body: string, params: object = {}): Promise<Page> {
  // Nothing here belongs to the site, so only the functions called by a test change the text.
  const address = 'untouched.example/text';
  answer(address, { body: `<!doctype html>${body}` });
  const page = await openPage(address);
  await addValueStore(page, { ao3_formatting_profiles: [{ id: 'fmt_default', params }] });
  // The page has no GM_addStyle of its own. This one appends each style sheet to the head, where a
  // later one wins over an earlier one of equal weight.
  await page.evaluate(() => {
    Object.assign(window, {
      GM_addStyle: (css: string) =>
        document.head.append(Object.assign(document.createElement('style'), { textContent: css })),
    });
  });
  await loadModule(page, 'tests/reading-assistant/reading-format-module.ts');
  return page;
}

// Square brackets mark where a block should begin and end. An empty result means that the text
// must stay as it is. In the first row the white space after the last line break gets no block,
// while the space before the second line belongs to that line's block.
test.each([
  {
    what: 'lines become blocks',
    from: 'One<br><br> <i>Two</i> and<br>\n',
    to: '[One]<br><br>[ <i>Two</i> and]<br>\n',
  },
  { what: 'line breaks within a phrase part nothing', from: '<i>One<br>Two</i>', to: '' },
])('$what', async ({ from, to }) => {
  const page = await openText(`<div class="userstuff"><p data-detected-lang="en">${from}</p>`);
  const blocks = await page.evaluate(() => {
    // The page is split first and then the same paragraph again. The expected text has one span
    // around each line, so a second call that wrapped finished blocks once more would fail.
    module.splitBrParagraphs();
    module.splitBrParagraphs(document.querySelector('p')!);
    return document.querySelector('p')!.innerHTML;
  });
  // Each block has to carry the language of its paragraph.
  const start = '<span class="ao3-text-block" data-detected-lang="en">';
  expect(blocks).toBe((to || from).replaceAll('[', start).replaceAll(']', '</span>'));
});

test('every line of the chosen regions gets the same indent', async () => {
  // The notes lie outside the chapters, and only work_text is chosen, so they must keep their
  // typed spaces and stay at the margin.
  const notes = '<div class="notes"><div class="userstuff"><p>\u3000\u3000Notes</p></div></div>';
  const lines = '<p>\u3000<i>\u3000One</i></p><p>Two</p><p>&nbsp; Three<br>Four</p>';
  const list =
    '<ul><li>Five</li><li><span class="ao3-original-content">Six</span></li><li><p>Seven</p></li>' +
    '<li><span class="ao3-text-block">Eight</span><ul></ul></li></ul>';
  const page = await openText(
    `${notes}<div id="chapters"><div class="userstuff">${lines}${list}</div></div>`,
    { indent: 'force_indent', indentElements: ['work_text'] },
  );
  // The range measures the text itself, since the box of a paragraph starts at the same place with
  // or without an indent. The body's margin is 8 pixels, so 40 means an indent of 32, two letters
  // of 16 pixels. The text Four follows a line break, where an ordinary text-indent has no effect.
  // List items stand at 8 + 40 = 48 and get no indent of their own.
  const indents = await page.evaluate(() => {
    module.applyFormatting();
    const texts = document.createTreeWalker(document.body, NodeFilter.SHOW_TEXT);
    const places: [string, number][] = [];
    while (texts.nextNode()) {
      const { data } = texts.currentNode as Text;
      const range = new Range();
      range.selectNodeContents(texts.currentNode);
      if (data.trim()) places.push([data, range.getBoundingClientRect().left]);
    }
    return places;
  });
  // Beside the page's own margin.
  expect(indents).toEqual([
    ['\u3000\u3000Notes', 8],
    ['One', 40],
    ['Two', 40],
    ['Three', 40],
    ['Four', 40],
    // Beside their bullets, which stand 40 pixels away from the margin.
    ['Five', 48],
    ['Six', 48],
    ['Seven', 48],
    ['Eight', 48],
  ]);
});

test('lines stay lines when the page’s translations are cleared', async () => {
  const page = await openChapter('<p><i>One</i><br><i>Two</i></p>');
  await page.waitForSelector('.ao3-text-block');
  await page.waitForSelector('.translate-me-ao3-button');
  // The change to unit mode is what clears the page. The blocks around the two lines have to
  // outlast it.
  await page.evaluate(() => {
    const detail = { mode: 'unit' };
    document.dispatchEvent(new CustomEvent('ao3-mode-changed', { detail }));
  });
  await expect.poll(() => page.$$eval('.ao3-text-block', ({ length }) => length)).toBe(2);
});

test('the page styles do not slow down the joining of many lines', { retry: 2 }, async () => {
  const lines = Array.from({ length: 4000 }, (_, i) => `Line ${i} of <em>a letter</em>`);
  const page = await openText(
    `<div class="userstuff"><blockquote>${lines.join('<br>')}</blockquote></div>`,
  );
  // The clean-up joins the lines, so each round splits them again first. Reading a rectangle
  // forces the layout before the clock starts, which keeps that work out of the result. The
  // shortest of three rounds is the one least disturbed by other work.
  const time = () =>
    page.evaluate(() => {
      const times = Array.from({ length: 3 }, () => {
        module.splitBrParagraphs();
        document.body.getBoundingClientRect();
        const start = performance.now();
        module.deepCleanup(document.body);
        return performance.now() - start;
      });
      return Math.min(...times);
    });
  const plainTime = await time();
  await page.evaluate(() => module.initGlobalStyles());
  // A ratio holds on slow and fast machines alike: if the clean-up takes 20 ms without the styles,
  // it must take less than 80 ms with them.
  expect((await time()) / plainTime).toBeLessThan(4);
});

test('what a writer has copied out of a translated page is her own text', async () => {
  // The chapter itself contains the class names that mark originals and translations. Taken for
  // such marks, the first words would be hidden, because only translations are shown here.
  const page = await openChapter(
    `<p><span class="ao3-original-content">Copied words</span>
      <span class="ao3-translated-content mine">and more</span></p>`,
    { translation_display_mode: 'translation_only' },
  );
  const paragraph = await page.waitForSelector('[role="article"] p');
  expect(await paragraph?.evaluate((element) => element.innerText)).toBe('Copied words and more');
  // The marks must go, and an empty class attribute with them, but the writer's own class stays.
  expect(await paragraph?.evaluate((element) => element.innerHTML)).toMatch(
    /^<span>Copied words<\/span>\s*<span class="mine">and more<\/span>$/,
  );
});

test('translations stand below their originals, or alone', async () => {
  const mark = (name: string, text: string) => `<span class="ao3-${name}">${text}</span>`;
  const unit = (text: string) =>
    mark('original-content', text) + mark('translated-content', `${text}!`);
  const page = await openText(`<div class="userstuff">
    <p>${mark('text-block', unit('One'))}<br>${mark('text-block', unit('Two'))}<br><br>Three</p>
    <p data-translation-state="error">${unit('Failed')}</p>
    <a data-translation-state="translated">${mark('tag-original', 'Tag')}${mark('tag-translation', 'Tag!')}</a>
    <a data-translation-state="error">${mark('tag-original', 'Other tag')}</a></div>`);
  await page.evaluate(() => module.initGlobalStyles());
  // Splitting the rendered text shows which parts stand on lines of their own. Several line ends
  // in a row count as one, and hidden parts are missing.
  const getLines = () => page.$eval('div', (region) => region.innerText.split(/\s*\n/));
  // These stay in both modes: the first has no translation, and the others belong to a paragraph
  // whose translation failed, where hiding the original could hide the text.
  const rest = ['Three', 'Failed', 'Failed!'];
  expect(await getLines()).toEqual(['One', 'One!', 'Two', 'Two!', ...rest, 'TagTag! Other tag']);
  const getGap = () => styleOf(page, '.ao3-text-block > :last-child', 'margin-bottom');
  // The space parts one pair of original and translation from the next. It has to go when the
  // translations stand alone.
  expect(await getGap()).toBe('24px');
  await page.evaluate(() => module.applyDisplayModeChange('translation_only'));
  expect(await getLines()).toEqual(['One!', 'Two!', ...rest, 'Tag! Other tag']);
  expect(await getGap()).toBe('0px');
});

test('a translation alone stands beside its bullet', async () => {
  const page = await openText(
    `<ul><li><span class="ao3-text-block" data-translation-state="translated">
    <span class="ao3-original-content">One</span><span class="ao3-translated-content">One!</span>
    </span><ul><li>Two</li></ul></li></ul>`,
  );
  await page.evaluate(() => {
    module.initGlobalStyles();
    module.applyDisplayModeChange('translation_only');
  });
  const getTop = (selector: string) =>
    page.$eval(selector, (element) => element.getBoundingClientRect().top);
  // A hidden original that still took up a line would push the translation down, away from its
  // bullet.
  expect(await getTop('.ao3-translated-content')).toBe(await getTop('li'));
});

test('the end of a list item stands closer to its own translation than to the next item', async () => {
  const page = await openText(
    `<ul><li><ul><li>One</li></ul><span class="ao3-text-block">
    <span class="ao3-original-content">Two</span><span class="ao3-translated-content">Two!</span>
    </span></li><li id="next">Three</li></ul>`,
  );
  await page.evaluate(() => module.initGlobalStyles());
  // A DOMRect does not survive the way out of the page, but the plain object from toJSON does. It
  // has the same numbers and no methods.
  const getBox = (selector: string) =>
    page.$eval(selector, (element) => element.getBoundingClientRect().toJSON() as DOMRect);
  const translation = await getBox('.ao3-translated-content');
  const gapAbove = translation.top - (await getBox('.ao3-original-content')).bottom;
  // If 5 pixels part the original from its translation, at least 5 must follow before the next
  // item. Otherwise the translation would seem to belong to that item.
  expect((await getBox('#next')).top - translation.bottom).toBeGreaterThanOrEqual(gapAbove);
});

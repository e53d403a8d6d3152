import { strFromU8, unzipSync } from 'fflate';
import { readFile, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Page } from 'puppeteer-core';
import { expect, test } from 'vitest';
import { answer, openPage } from '../harness/index.ts';
import { afterUse, setPreference } from '../harness/session.ts';
import { checkEpub } from './check-epub.ts';
import { exportFiles, openWork, startExport, translateWork } from './export-page.ts';

const wholeWork = '/works/1002?view_full_work=true';

/** What the site lets authors write, and what it doesn't. */
const oddMarkup = `
  loose text <hr width="50%"><br dir="auto"><!-- a -- b -->
  <p align="center" id="1st">\u0001control \uFFFF</p>
  <p><a name="fn 1">anchor</a> <a href="#fn%201">to it</a> <a href="#gone">to none</a></p>
  <p id="fn 1"><u>u</u> <s>s</s> <mark>mark</mark> <q>q</q> <bdo dir="rtl">bdo</bdo></p>
  <center>centre <p>paragraph</p></center>
  <ruby>海霧<rp>(</rp><rt>うみぎり</rt><rp>)</rp></ruby> <ruby>漢<rt>kan</rt></ruby>
  <details><summary>More</summary>hidden</details>
  <p><img src="/a b.png" alt="A chart"> <a href="/z"><img src="/b.png"></a></p>
  <video src="/v.mp4"></video><audio><source src="/a.mp3"></audio><iframe src="/embed"></iframe>
  <blockquote>loose <b>text</b><p>paragraph</p>tail</blockquote><blockquote></blockquote>
  <ol start="4">text<li>a<ul><li>b</li></ul></li><ul><li>nested</li></ul></ol><ul></ul>
  <dl>text<dt>a<p>p</p></dt><dd>b</dd></dl><dl></dl><li>stray</li>
  <table border="1"><caption>c</caption><tfoot><tr><td>f</td></tr></tfoot>
    <tr><td rowspan="2">x<p>y</p></td></tr><tr></tr></table><table></table>
  <em><p>block in em</p><ul><li>li</li></ul><hr></em><h1>h<p>p</p></h1>
  <p><a id="注①" href="#注②">①</a> <a id="注②" href="#%E6%B3%A8%E2%91%A0">②</a></p>
  <p><a href="mailto: me@example.org?subject=A b">mail</a> <a href='mailto:"Me" <me@example.org>'>M</a></p>
  <a href="javascript:alert(1)">js</a> <a href="http://[bad">bad</a>
  <a href="https://example.org/a|b%?c={d}[e]^#f#g">odd</a> <a><p>block</p></a>
  <pre>pre <big>b</big><sup>s</sup></pre><form><input><button>b</button></form><svg></svg>
  <p lang="no such!" dir="rtl" style="background: url(https://example.org/x.png)">p</p>
  <custom-element>custom</custom-element>`;

/** Adds the texts of the site's other works, and a chapter of any markup, to the one on the page. */
async function addChapters(page: Page, markup: string): Promise<void> {
  // The markup goes through the browser's HTML parser, so the export meets it as a page would hold
  // it, with stray tags already sorted out. It comes first of the three added chapters, before the
  // texts of the two fetched works.
  await page.evaluate(async (lastChapter) => {
    const parse = (source: string) => new DOMParser().parseFromString(source, 'text/html');
    const texts = [parse(`<div>${lastChapter}</div>`).querySelector('div')!];
    for (const address of ['/works/1001', '/works/1005']) {
      const work = parse(await (await fetch(address)).text());
      texts.push(work.querySelector<HTMLDivElement>('#chapters > .userstuff')!);
    }
    for (const text of texts) {
      // Each text gets the same class and role, whatever it had in its own page, so that it counts
      // as a chapter's text here.
      text.className = 'userstuff module';
      text.role = 'article';
      const chapter = document.createElement('div');
      chapter.className = 'chapter';
      chapter.append(text);
      document.querySelector('#chapters')!.append(chapter);
    }
  }, markup);
}

function readBook(content: Uint8Array): Map<string, string> {
  // The map keeps the order of the archive, on which the test of the order of a book's parts
  // relies. Each entry is read as UTF-8.
  return new Map(Object.entries(unzipSync(content)).map(([path, data]) => [path, strFromU8(data)]));
}

test('the official checker has nothing to say about a book', async () => {
  const page = await openWork(wholeWork, { ao3_export_selected_formats: ['epub'] });
  // The chapters must be added before the translation, or they would have none. As translations
  // repeat their source, ids occur twice in the page, which the book must cope with too.
  await addChapters(page, oddMarkup);
  await translateWork(page);
  const [book] = await exportFiles(page);
  expect(await checkEpub(book!.content)).toEqual([]);
});

// In a ZIP file the first entry's name starts at byte 30, behind the fixed part of its header. The
// 8 bytes of "mimetype" and the 20 of its content then end at 58, provided that the entry comes
// first, is not compressed and has no extra field.
test('a book has its parts in order, and a work of one text no contents', async () => {
  const page = await openWork('/works/1001', {
    ao3_export_selected_formats: ['epub'],
    translation_display_mode: 'translation_only',
  });
  await translateWork(page);
  const [file] = await exportFiles(page);
  // The file is named after the original title, even though only translations are displayed; the
  // title within the book is the translated one.
  expect(file!.name).toBe(
    "The Lamplighter's Arithmetic - Ash Lantern (quillandcinder), tidewright.epub",
  );
  // Readers tell a book by this text at this place.
  expect(file!.content.toString('latin1', 30, 58)).toBe('mimetypeapplication/epub+zip');
  const book = readBook(file!.content);
  // These are in archive order. A page of contents would show up here as one more path.
  const texts = [...book.keys()].filter((path) => path.startsWith('OEBPS/Text/'));
  expect(texts.map((path) => path.slice('OEBPS/Text/'.length))).toEqual([
    'titlepage.xhtml',
    'imprint.xhtml',
    'foreword.xhtml',
    'chapter1.xhtml',
    'about.xhtml',
  ]);
  expect(book.get('OEBPS/content.opf')).toContain(
    '<dc:title>译：The Lamplighter&apos;s Arithmetic<',
  );
  expect(book.get('OEBPS/toc.ncx')).toContain('<text>第 1 章</text>');
  const chapter = book.get('OEBPS/Text/chapter1.xhtml')!;
  // The drop cap is the first letter of what is displayed: here the mark that begins the
  // translation, not the first letter of the source.
  expect(chapter).toContain('<span class="drop-cap">译</span>');
  expect(chapter).not.toContain('ao3-original-content');
  // The notes stand in the same file as the chapter, behind their heading, and are translated as
  // well.
  expect(chapter).toMatch(/End Notes.*译：The tide table/s);
});

test("the notes at a work's end follow its last chapter, and begin no book", async () => {
  const page = await openWork('/works/1002/chapters/2005?show_comments=true');
  // The notes are put into the chapter's preface, ahead of its text, but are marked as end notes.
  // Place alone would make them a foreword.
  await page.$eval('#chapters > .chapter > .preface', (preface) => {
    preface.insertAdjacentHTML(
      'beforeend',
      '<div class="end notes module"><blockquote class="userstuff"><p>So it ends.</p></blockquote></div>',
    );
  });
  const exported = await openExported((await exportFiles(page))[0]!.content);
  expect(await exported.$('.foreword-page')).toBeNull();
  // The notes of the work and those of the chapter end up together, in the order in which the page
  // has them.
  expect(
    await exported.$$eval('.chapter-end-notes p', (lines) => lines.map((p) => p.textContent)),
  ).toEqual(['So it ends.', 'Thank you for walking the whole corridor with me.']);
});

test('a page without a work says that there is nothing to export', async () => {
  // The panel and its button are on this page too, though it shows no work.
  const page = await openWork('/works');
  await startExport(page);
  // This kind of selector also finds text within shadow roots, where the panel has its messages.
  await page.waitForSelector('::-p-text(当前页面没有可导出的作品。)');
});

// Addresses become whole, so "/b" gains the site's host, but "#note" stays a link within the file.
// The picture stands in both texts and is kept once: in the original when both are displayed, in
// the translation when that stands alone. The sound is missing from the translation, so it is
// taken over from the original and put before it.
test.each([
  {
    display: 'bilingual',
    text:
      '<p><span class="ao3-text-block"><span class="ao3-original-content">' +
      '<span class="drop-cap">A</span> <a href="https://archiveofourown.org/b">b</a>' +
      '<img src="https://archiveofourown.org/c">' +
      '<audio src="https://archiveofourown.org/d"></audio></span>' +
      '<span class="ao3-translated-content" style="margin-bottom: 1.5em;">甲</span></span>' +
      '<span class="ao3-text-block">C</span><br></p><p>D</p><p><a href="#note">1</a></p>',
  },
  {
    display: 'translation_only',
    text:
      '<p><span class="ao3-text-block"><audio src="https://archiveofourown.org/d"></audio><br>' +
      '<span class="drop-cap">甲</span>' +
      '<img src="https://archiveofourown.org/c"></span><br>' +
      '<span class="ao3-text-block">C</span><br></p><p>D</p><p><a href="#note">1</a></p>',
  },
])('a web page holds the text as the $display display shows it', async ({ display, text }) => {
  const page = await openWork('/works/1001', { translation_display_mode: display });
  // This is a text in the middle of its life: one part translated, one not yet, and one whose
  // translation failed. The failure message, the translate button, the hidden heading and the
  // indents of wide spaces are not to reach the file, while the untranslated parts keep their
  // source.
  await page.$eval('#chapters > .userstuff', (region) => {
    region.setHTMLUnsafe(
      '<h3 class="landmark heading">Work Text:</h3>' +
        '<p data-br-split="true"><span class="ao3-text-block" data-translation-state="translated">' +
        '<span class="ao3-original-content">　　A <a href="/b">b</a><img src="/c">' +
        '<audio src="/d"></audio></span>' +
        '<br class="ao3-line-start"><span class="ao3-translated-content">甲<img src="/c"></span></span><br>' +
        '<span class="ao3-text-block">C</span><br></p>' +
        '<p data-translation-state="error"><span class="ao3-original-content">D</span>' +
        '<span class="ao3-translated-content ao3-translation-error">翻译失败：</span></p>' +
        '<div class="translate-me-ao3-wrapper">翻译</div><p>　　<a href="#note">1</a></p>',
    );
  });
  const [file] = await exportFiles(page);
  const exported = await openExported(file!.content);
  expect(await exported.$eval('.chapter-text', (region) => region.innerHTML)).toBe(text);
  // As the site names them in its addresses, which no translation changes.
  expect(await exported.$eval('.imprint-page', (region) => region.textContent)).toContain(
    'Lighthouses & Lamps, Vol. 2 Spoilers, #LanternWeek2023, What If?',
  );
});

test('a web page fits a phone, whatever the work holds', async () => {
  const page = await openWork('/works/1001');
  // Three things here are wider than a phone: a picture of 900 pixels, a single long word in a
  // table, and a preformatted line that doesn't wrap by itself.
  await page.$eval('#chapters > .userstuff', (region) => {
    region.setHTMLUnsafe(
      '<p>A</p><p><img src="data:image/gif;base64,R0lGODlhAQABAAAAACw=" width="900"></p>' +
        '<table><td>Donaudampfschifffahrtselektrizitätenhauptbetriebswerkbauunterbeamter</table>' +
        '<pre>In such a text, lines break nowhere but where the writer wanted them to.</pre>',
    );
  });
  const exported = await openExported((await exportFiles(page))[0]!.content);
  await exported.setViewport({ width: 360, height: 640 });
  // The scroll width grows with whatever sticks out, so it equals the 360 pixels of the viewport
  // only if nothing does.
  const width = await exported.evaluate(() => document.documentElement.scrollWidth);
  expect(width).toBe(360);
});

test('chapters are listed and headed by number and name', async () => {
  // No formats are stored, in which case the export writes a web page.
  const page = await openWork(wholeWork);
  await translateWork(page);
  const exported = await openExported((await exportFiles(page))[0]!.content);
  const getTexts = (selector: string) =>
    exported.$$eval(selector, (elements) => elements.map(({ textContent }) => textContent));
  // The slice takes the second and third chapters: one with a name, and one that has just its
  // number.
  expect((await getTexts('.toc-item')).slice(1, 3)).toEqual([
    '第 2 章 The Corridor That Counts',
    '第 3 章',
  ]);
  expect((await getTexts('.chapter-page > h2 > .ao3-translated-content'))[1]).toBe(
    '第 2 章 译：The Corridor That Counts',
  );
  // Each link is followed by using its address as a selector. One that leads nowhere gives
  // undefined, and so fails the comparison below.
  const targets = await exported.$$eval('.toc-item a', (links) =>
    links.map((link) => document.querySelector(link.getAttribute('href')!)?.className),
  );
  expect(targets).toEqual(Array(5).fill('chapter-page'));
});

test('a chapter that is shown alone keeps its number', async () => {
  // The book holds a single chapter, so counting its chapters would give 1. The number has to come
  // from the work.
  const page = await openWork('/works/1002/chapters/2002', {
    ao3_export_selected_formats: ['epub'],
  });
  const [file] = await exportFiles(page);
  expect(readBook(file!.content).get('OEBPS/toc.ncx')).toContain(
    '<text>第 2 章 The Corridor That Counts</text>',
  );
});

test('a format that fails is reported and stops no other', async () => {
  const page = await openWork('/works/1001', { ao3_export_selected_formats: ['epub', 'html'] });
  await page.evaluate(() => {
    // The EPUB needs a random identifier and fails without one; the web page needs none. So one
    // file is awaited, although two formats are chosen.
    crypto.randomUUID = () => {
      throw new Error('No luck');
    };
  });
  const [file] = await exportFiles(page);
  expect(file!.name).toMatch(/\.html$/);
  await page.waitForSelector('::-p-text(导出 EPUB 失败: No luck)');
});

test('a PDF holds all chapters, waits for no lost picture, and a template runs no script', async () => {
  // The style sheet closes its own style element and goes on with a script. If that ran in the
  // print frame, it would change the id of the page's body, which is compared further down.
  const css = `h2 { color: red }</style><script>parent.document.body.id = 'changed'</script>`;
  const template = { id: 'own', name: 'Own', isProtected: false, css };
  const page = await openWork(wholeWork, {
    ao3_export_selected_formats: ['pdf'],
    ao3_export_templates: { html: [], epub: [], pdf: [template] },
    ao3_export_selected_templates: { pdf: 'own' },
  });
  // This answer never comes, so the picture keeps loading for as long as the test runs. The export
  // has to print without it.
  answer('pictures.example', () => new Promise(() => {}));
  await page.$eval('.userstuff.module', (chapter) => {
    const picture = Object.assign(new Image(), { src: 'https://pictures.example', alt: 'Late' });
    chapter.prepend(picture);
  });
  // The title is read before the export starts, since the tab bears the work's name during
  // printing and must get its own back.
  const title = await page.title();
  const file = await printToFile();
  // A PDF is printed and not offered as a download, so the helper that collects clicked links
  // would wait in vain.
  await startExport(page);
  // The order of these waits follows the export: the tab takes the work's name, gets its own back,
  // and the frame goes away.
  await page.waitForFunction(() => document.title === 'A Map of Every Door - tidewright');
  await page.waitForFunction((name) => document.title === name, {}, title);
  await page.waitForFunction(() => !document.querySelector('body > iframe'));
  expect(await page.$eval('body', ({ id }) => id)).toBe('');
  // Until the browser has created the file, reading fails and counts as empty. The end marker
  // tells that it has been written to the end, so no half of it is parsed.
  const printed = () => readFile(file, 'latin1').catch(() => '');
  await expect.poll(printed).toContain('%%EOF');
  const printedText = await readPdf(await readFile(file));
  expect(printedText).toContain('https://archiveofourown.org/works/1002');
  // The frame's own address must not be printed, neither in a margin nor as the target of a link
  // within the text.
  expect(printedText).not.toContain('blob:');
  const text = getLetters(printedText);
  // Whole paragraphs could be parted by the end of a page.
  const lines = await page.$$eval('.userstuff.module > :last-child, details > p', (paragraphs) =>
    paragraphs.map(({ textContent }) => textContent.slice(0, 30)),
  );
  // This guards the next check, which would pass without comparing anything if the selector found
  // nothing.
  expect(lines).toHaveLength(6);
  // Filtering for the lines that are missing, instead of testing each for presence, makes a
  // failure name them.
  expect(lines.filter((line) => !text.includes(getLetters(line)))).toEqual([]);
});

test('a tab has its title again also after a hasty second press', async () => {
  const page = await openWork('/works/1001', { ao3_export_selected_formats: ['pdf'] });
  const title = await page.title();
  await printToFile();
  await startExport(page);
  // At the second press the tab may already bear the work's name. If the export then took that for
  // the title to restore, the tab would keep it for good.
  await startExport(page);
  // Both frames must have been there before their absence means that both prints are over.
  await page.waitForFunction(() => document.querySelectorAll('body > iframe').length === 2);
  await page.waitForFunction(() => !document.querySelector('body > iframe'));
  expect(await page.title()).toBe(title);
});

async function openExported(content: Uint8Array): Promise<Page> {
  // The answer must be in place before the page asks for it. From this address the file has to
  // stand on its own, without the site's styles and scripts.
  answer('untouched.example/exported', { body: content });
  return openPage('untouched.example/exported');
}

/** Has the browser print into a file instead of asking, and gives its path. */
async function printToFile(): Promise<string> {
  // The process number keeps test runs at the same time from writing to one file.
  const file = join(tmpdir(), `printed-${process.pid}.pdf`);
  const printer = 'print.printer_Mozilla_Save_to_PDF';
  const preferences = {
    'print_printer': 'Mozilla Save to PDF',
    [`${printer}.print_to_filename`]: file,
    [`${printer}.print_to_file`]: true,
    'print.always_print_silent': true,
  };
  for (const [name, value] of Object.entries(preferences)) await setPreference(name, value);
  // With force, a file that was never printed is no error.
  afterUse(() => rm(file, { force: true }));
  return file;
}

/** Reads a PDF in the browser's own viewer. */
async function readPdf(content: Uint8Array): Promise<string> {
  answer('untouched.example/printed.pdf', { body: content, type: 'application/pdf' });
  const page = await openPage('untouched.example/printed.pdf');
  // The viewer sets its document only when the PDF has been opened, which is later than the load
  // of the page.
  await page.waitForFunction(() => Reflect.get(window, 'PDFViewerApplication')?.pdfDocument);
  return page.evaluate(async () => {
    const { pdfDocument } = Reflect.get(window, 'PDFViewerApplication');
    const texts: string[] = [];
    // The viewer counts pages from 1, so the last number is the count itself.
    for (let number = 1; number <= pdfDocument.numPages; number++) {
      const { items } = await (await pdfDocument.getPage(number)).getTextContent();
      texts.push(...items.map(({ str }: { str: string }) => str));
    }
    // The pieces are joined without spaces, so words can run together. The comparison drops spaces
    // anyway.
    return texts.join('');
  });
}

/** In print, lines break elsewhere; and quotation marks are often read wrongly. */
function getLetters(text: string): string {
  // "It's 3 doors" becomes "Itsdoors" on both sides. Digits and letters beyond a to z go as well,
  // so a line needs some plain Latin letters to be compared at all.
  return text.replaceAll(/[^a-z]/gi, '');
}

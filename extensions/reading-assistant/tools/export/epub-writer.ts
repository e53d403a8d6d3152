/** Writes a work as an EPUB 2 book. */
import type { Zippable } from 'fflate';
import { saveFile } from '../../core/save-file.ts';
import { TimeSlicer } from '../../core/timing.ts';
import { TranslationClass } from '../../core/translation-marks.ts';
import { parseMarkup } from '../../core/markup.ts';
import {
  buildAboutText,
  buildChapter,
  buildContents,
  buildForeword,
  buildImprint,
  buildTitlePage,
  getChapterLabel,
} from './document-builder.ts';
import { escapeXML } from './escape-xml.ts';
import type { ExportChapter, ExportMetadata } from './work-page-reader.ts';
import { toXMLText, writeXHTML } from './xhtml-writer.ts';

/** One file of the book's text. */
interface BookPage {
  /**
   * Names the page's file and is its id in the manifest and the spine, so it must be unique in the
   * book and fit for a file name and an XML id.
   */
  id: string;
  /**
   * Plain text, not markup: the navigation file escapes it.
   */
  label: string;
  /** Markup. */
  body: string;
}

/**
 * The path must be that of the package file which generateEPUB adds, as reading systems find the
 * book through it.
 */
const CONTAINER = `<?xml version="1.0" encoding="UTF-8"?>
<container version="1.0" xmlns="urn:oasis:names:tc:opendocument:xmlns:container">
  <rootfiles>
    <rootfile full-path="OEBPS/content.opf" media-type="application/oebps-package+xml"/>
  </rootfiles>
</container>`;

/**
 * Writes the pages first and notes each, then the two files that list them, and packs everything
 * at the end.
 */
export async function generateEPUB(
  metadata: ExportMetadata,
  chapters: ExportChapter[],
  css: string,
  fileName: string,
): Promise<void> {
  // Its tables are made when it loads, which no other page shall pay for.
  const { strToU8, zipSync } = await import('./zip.ts');
  const pages: BookPage[] = [];
  // Reading systems tell the archive by its first entry, which has to be readable as it is.
  const files: Zippable = {
    'mimetype': [strToU8('application/epub+zip'), { level: 0 }],
    'META-INF/container.xml': strToU8(CONTAINER),
    'OEBPS/Styles/style.css': strToU8(css),
  };
  // createPages is a generator: a chapter is built when the loop asks for it, so the pause after
  // each page also spreads the building, not just the writing.
  for (const page of createPages(metadata, chapters)) {
    files[`OEBPS/Text/${page.id}.xhtml`] = strToU8(writeXHTML(page.label, page.body));
    pages.push(page);
    await TimeSlicer.yieldIfNeeded();
  }
  // The package and the navigation file must name the same identifier, so it is made once and
  // handed to both. Each export gets a new one.
  const uuid = crypto.randomUUID();
  const title = getPlainTitle(metadata.title);
  files['OEBPS/content.opf'] = strToU8(createPackageFile(metadata, title, uuid, pages));
  files['OEBPS/toc.ncx'] = strToU8(createNavigationFile(title, uuid, pages));
  // The archive follows the order in which the keys were added, which keeps the mimetype entry
  // first.
  await saveFile(zipSync(files), `${fileName}.epub`, 'application/epub+zip');
}

/**
 * The order of the yields is the reading order of the book: manifest, spine and navigation are all
 * made from it.
 */
function* createPages(metadata: ExportMetadata, chapters: ExportChapter[]): Generator<BookPage> {
  yield { id: 'titlepage', label: 'Title Page', body: buildTitlePage(metadata) };
  yield { id: 'imprint', label: 'Imprint', body: buildImprint(metadata) };
  const foreword = buildForeword(metadata);
  if (foreword) yield { id: 'foreword', label: 'Foreword', body: foreword };
  // These addresses must match the chapter ids given below: the second chapter is "chapter2" and
  // its file "chapter2.xhtml". They hold no folder, since the pages lie side by side.
  const contents = buildContents(chapters, (number) => `chapter${number}.xhtml`);
  if (contents) yield { id: 'toc', label: 'Table of Contents', body: contents };
  for (const [index, chapter] of chapters.entries()) {
    const label = getChapterLabel(chapter, index);
    // No id for the chapter's element: each chapter is a file of its own, and the contents link to
    // the file.
    yield { id: `chapter${index + 1}`, label, body: buildChapter(chapters, index) };
  }
  yield { id: 'about', label: 'About Yarrowen', body: buildClosingPage() };
}

function buildClosingPage(): string {
  return [
    '<div class="about-page"><h2 class="text-center" style="margin-bottom: 3em">THE END</h2>',
    '<hr style="width: 50%; margin: 2em auto"/>',
    `<h3 class="text-center">About Yarrowen</h3>${buildAboutText()}</div>`,
  ].join('');
}

/**
 * The manifest declares the files and the spine puts the pages in order by their manifest ids;
 * `toc="ncx"` points to the navigation file's item in the same way. Paths are relative to this
 * file's folder, hence "Text/" without "OEBPS/". The title comes as plain text and is escaped
 * here.
 */
function createPackageFile(
  { author, language }: ExportMetadata,
  title: string,
  uuid: string,
  pages: BookPage[],
): string {
  const items = pages.map(
    ({ id }) => `<item id="${id}" href="Text/${id}.xhtml" media-type="application/xhtml+xml"/>`,
  );
  return `<?xml version="1.0" encoding="utf-8"?>
<package xmlns="http://www.idpf.org/2007/opf" unique-identifier="BookId" version="2.0">
  <metadata xmlns:dc="http://purl.org/dc/elements/1.1/" xmlns:opf="http://www.idpf.org/2007/opf">
    <dc:title>${toText(title)}</dc:title>
    <dc:creator opf:role="aut">${toText(author)}</dc:creator>
    <dc:language>${language}</dc:language>
    <dc:identifier id="BookId">urn:uuid:${uuid}</dc:identifier>
  </metadata>
  <manifest>
    <item id="css" href="Styles/style.css" media-type="text/css"/>
    <item id="ncx" href="toc.ncx" media-type="application/x-dtbncx+xml"/>
    ${items.join('\n    ')}
  </manifest>
  <spine toc="ncx">
    ${pages.map(({ id }) => `<itemref idref="${id}"/>`).join('\n    ')}
  </spine>
</package>`;
}

/**
 * Gives each page one entry on a single level, which is why the depth is 1. Entries count from 1
 * in the order of the spine: with a foreword and several chapters, the first chapter is the fifth.
 */
function createNavigationFile(title: string, uuid: string, pages: BookPage[]): string {
  const points = pages.map(
    ({ id, label }, index) => `<navPoint id="navPoint-${index + 1}" playOrder="${index + 1}">
      <navLabel><text>${toText(label)}</text></navLabel>
      <content src="Text/${id}.xhtml"/>
    </navPoint>`,
  );
  return `<?xml version="1.0" encoding="UTF-8"?>
<ncx xmlns="http://www.daisy.org/z3986/2005/ncx/" version="2005-1">
  <head>
    <meta name="dtb:uid" content="urn:uuid:${uuid}"/>
    <meta name="dtb:depth" content="1"/>
    <meta name="dtb:totalPageCount" content="0"/>
    <meta name="dtb:maxPageNumber" content="0"/>
  </head>
  <docTitle><text>${toText(title)}</text></docTitle>
  <navMap>
    ${points.join('\n    ')}
  </navMap>
</ncx>`;
}

/**
 * For texts that go straight into the package and navigation templates, without passing through
 * writeXHTML.
 */
function toText(text: string): string {
  return escapeXML(toXMLText(text));
}

/** A title in two languages gives both, side by side. */
function getPlainTitle(markup: string): string {
  const { content } = parseMarkup(markup);
  const source = content.querySelector(`.${TranslationClass.original}`);
  const translation = content.querySelector(`.${TranslationClass.translated}`);
  // Both parts are needed for the pair; otherwise the text of the whole title is taken.
  if (!source || !translation) return content.textContent!.trim();
  return `${source.textContent.trim()} ${translation.textContent.trim()}`;
}

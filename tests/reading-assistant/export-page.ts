// Works of the stand-in site, and the files that the assistant makes of them.
import type { Page } from 'puppeteer-core';
import { openPage } from '../harness/index.ts';
import { replaceStorage } from './extension-storage.ts';

export interface ExportedFile {
  name: string;
  content: Buffer;
}

/** Opens a page of the site whose reader has stored these values and no others. */
export async function openWork(path: string, values: Record<string, unknown> = {}): Promise<Page> {
  // The values must be stored before the page opens, so that they are there when the extension
  // starts on it.
  await replaceStorage(values);
  const page = await openPage(`archiveofourown.org${path}`, { loggedIn: true });
  // The button sits in a shadow root, which a plain selector doesn't enter. Once it exists,
  // callers can press it at once.
  await page.waitForFunction(() =>
    document.querySelector('#yarrowen-host')?.shadowRoot?.querySelector('#btn-export-execute'),
  );
  return page;
}

/** Marks the work as translated, with translations that repeat their source. */
export async function translateWork(page: Page): Promise<void> {
  await page.evaluate(() => {
    const showPair = (unit: Element, names: [string, string], translation: (string | Node)[]) => {
      const [original, translated] = names.map((className) =>
        Object.assign(document.createElement('span'), { className }),
      ) as [HTMLElement, HTMLElement];
      translated.append(...translation);
      // Appending moves the nodes, so the unit is empty by the time the two spans take their
      // place.
      original.append(...unit.childNodes);
      unit.replaceChildren(original, translated);
    };
    const blocks = 'p, ul, ol, dl, table, blockquote';
    for (const unit of document.querySelectorAll('.userstuff :is(p, li, dt, dd, td, th, pre)')) {
      // Only the innermost blocks become units: a list item that holds another list is passed
      // over, and the items of the inner list get their own pairs.
      if (unit.querySelector(blocks)) continue;
      // A node can be in one place only, so the translation needs deep copies. They repeat the ids
      // of the source as well.
      const content = [...unit.cloneNode(true).childNodes];
      showPair(unit, ['ao3-original-content', 'ao3-translated-content'], ['译：', ...content]);
      unit.setAttribute('data-translation-state', 'translated');
    }
    for (const title of document.querySelectorAll('h2.title.heading, h3.title')) {
      // The number stays in front: "Chapter 2: Name" becomes "Chapter 2: 译：Name". Without such a
      // beginning the group is empty, and the mark comes first.
      const name = title.textContent.trim().replace(/^((?:Chapter|第) .*?: )?/, '$1译：');
      showPair(title, ['ao3-original-title', 'ao3-translated-title'], [name]);
    }
  });
}

/** Presses the panel's button. */
export async function startExport(page: Page): Promise<void> {
  await page.$eval('#yarrowen-host >>> #btn-export-execute', (button) =>
    (button as HTMLButtonElement).click(),
  );
}

/** Exports the work and gives its files once there are as many. */
export async function exportFiles(page: Page, count = 1): Promise<ExportedFile[]> {
  // The listener has to be there before the export starts. It catches the clicks on download
  // links, and keeps the browser from saving the files.
  await page.evaluate(() => {
    const saved: Promise<{ name: string; content: string }>[] = [];
    Object.assign(window, { saved });
    document.addEventListener('click', (event) => {
      const link = event.target as HTMLAnchorElement;
      if (!link.download) return;
      event.preventDefault();
      // The promise is stored at the click, so the files can be counted before their bytes are
      // read. Reading starts at once, in case the address is soon given up.
      saved.push(read(link.download, link.href));
    });

    async function read(name: string, address: string) {
      const bytes = new Uint8Array(await (await fetch(address)).arrayBuffer());
      // The result of an evaluation can't carry raw bytes, so each becomes one character: byte
      // 0xE6 travels as U+00E6, and Latin-1 turns it back into 0xE6.
      return { name, content: Array.from(bytes, (byte) => String.fromCharCode(byte)).join('') };
    }
  });
  await startExport(page);
  // The count must match exactly, so a wrong one ends in a timeout.
  await page.waitForFunction((wanted) => Reflect.get(window, 'saved').length === wanted, {}, count);
  const files = await page.evaluate(
    () => Promise.all(Reflect.get(window, 'saved')) as Promise<{ name: string; content: string }[]>,
  );
  return files.map(({ name, content }) => ({ name, content: Buffer.from(content, 'latin1') }));
}

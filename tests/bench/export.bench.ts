/*
 * Times the export of a very long work as an EPUB, from the click on the export button to the
 * click on the download link. The work is first padded with copies of its own chapters, and ten
 * parses of the same markup by the browser serve as the yardstick.
 */
import { test } from 'vitest';
import { openWork } from '../reading-assistant/export-page.ts';
import { measure, printRatio } from './measure.ts';

test('writing a book of 350,000 words', async () => {
  const page = await openWork('/works/1002?view_full_work=true', {
    ao3_export_selected_formats: ['epub'],
  });
  await page.evaluate(() => {
    const work = document.querySelector('#chapters')!;
    // A fixed copy of the list, since children is live: spreading it anew would double the work in
    // each turn instead of adding one set of chapters.
    const chapters = [...work.children];
    while (work.textContent.split(/\s+/).length < 350_000) {
      work.append(...chapters.map((chapter) => chapter.cloneNode(true)));
    }
  });
  const writeBook = () =>
    page.evaluate(
      () =>
        new Promise<number>((resolve) => {
          const start = performance.now();
          // The click on the button reaches the document too, with the host as its target, and is
          // passed over because the host has no download. The link's click ends the round, and
          // preventDefault keeps the browser from saving the file.
          const finish = (event: Event) => {
            if (!(event.target as HTMLAnchorElement).download) return;
            event.preventDefault();
            document.removeEventListener('click', finish);
            resolve(performance.now() - start);
          };
          document.addEventListener('click', finish);
          const { shadowRoot } = document.querySelector('#yarrowen-host')!;
          shadowRoot!.querySelector<HTMLElement>('#btn-export-execute')!.click();
        }),
    );
  const parse = () =>
    page.evaluate(() => {
      const markup = document.querySelector('#chapters')!.innerHTML;
      const start = performance.now();
      for (let i = 0; i < 10; i++) new DOMParser().parseFromString(markup, 'text/html');
      return performance.now() - start;
    });
  printRatio('parsing the work ten times', await measure(writeBook, 5), await measure(parse, 5));
});

// What the reading assistant costs pages of its site, next to the same pages without it.
import { join } from 'node:path';
import { inject, test } from 'vitest';
import { extensions } from '../../tools/firefox.ts';
import { answer, openPage, withoutExtensions } from '../harness/index.ts';
import { getBrowser } from '../harness/session.ts';
import { measureCosts, printCosts } from './page-costs.ts';

/** Some of them have more of one element than the stand-in for the site. */
const pages = [
  { name: 'the front page', path: '/' },
  { name: 'a listing of 20 works', path: '/tags/The%20Lantern%20Coast%20(TV)/works' },
  {
    name: 'a work of 2,000 paragraphs',
    path: '/works/1002?view_full_work=true',
    repeated: { selector: '#chapters .userstuff > p', count: 2000 },
  },
  {
    name: '500 comments',
    path: '/works/1001?show_comments=true',
    repeated: { selector: 'li.comment', count: 500 },
  },
  {
    name: 'a list of 15,000 fandoms',
    path: '/media/TV%20Shows/fandoms',
    repeated: { selector: 'ul.tags.index > li', count: 15_000 },
  },
];

test.each(pages)('$name', async ({ name, path, repeated }) => {
  const address = `archiveofourown.org${path}`;
  await withoutExtensions(async () => {
    if (repeated) {
      const page = await openPage(address, { loggedIn: true });
      answer(address, { body: await page.evaluate(repeatElement, repeated) });
      // Its process would be taken for that of the measured page.
      await page.close();
    }
    const baseline = await measureCosts(address, { loggedIn: true });
    const firefox = await getBrowser();
    await firefox.installExtension(join(inject('buildFolder'), extensions.yarrowen.folder));
    printCosts(name, await measureCosts(address, { loggedIn: true }), baseline);
  });
});

/** Gives the page's markup with copies of the first element that matches, each on a line. */
function repeatElement({ selector, count }: { selector: string; count: number }): string {
  const element = document.querySelector(selector)!;
  for (let i = 1; i < count; i++) element.after('\n', element.cloneNode(true));
  return `<!doctype html>${document.documentElement.outerHTML}`;
}

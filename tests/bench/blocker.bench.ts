/*
 * Times how long the judging of a listing by tag rules takes in a real page, with 500 rules and
 * then with 5,000. The browser's own layout of the same 20 works is the yardstick for the first,
 * and the time with 500 rules is the yardstick for the second. The layout rounds also move the
 * works out of the inert template into the list, so they have to run before the judging.
 */
import { test } from 'vitest';
import { answer, loadModule, openPage } from '../harness/index.ts';
import { addValueStore } from '../reading-assistant/value-store.ts';
import { measure, printRatio } from './measure.ts';

declare const module: typeof import('../../extensions/reading-assistant/tools/blocker/page-blocking.ts');

const words = 'amber bridge candle drift ember fog garden harbour island juniper'.split(' ');
/**
 * Number 23 gives "drift candle 23". The pairs of words repeat after 100 numbers, but the number
 * at the end keeps the tags apart.
 */
const nameTag = (index: number) =>
  `${words[index % 10]} ${words[Math.floor(index / 10) % 10]} ${index}`;

function createWork(index: number): string {
  // Work 0 has the tags 0 to 39 and work 1 has 23 to 62, so neighbours share 17 tags.
  const tags = Array.from(
    { length: 40 },
    (_, tag) => `<li class="freeforms"><a class="tag">${nameTag(index * 23 + tag)}</a></li>`,
  );
  return `<li class="work blurb group" id="work_${index}"><div class="header module">
    <h4 class="heading"><a href="/works/${index}">Work ${index}</a> by <a rel="author">someone</a></h4>
    </div><ul class="tags commas">${tags.join('')}</ul></li>`;
}

/** Two in five hold a star, and none of them matches. */
const createRules = (count: number) =>
  Array.from({ length: count }, (_, index) =>
    index % 5 < 2 ? `*${words[index % 10]}*lamp ${index}*` : `${nameTag(index)} lamp`,
  ).join(', ');

test('judging a listing of 20 works with 40 tags each', async () => {
  const works = Array.from({ length: 20 }, (_, index) => createWork(index)).join('');
  answer('untouched.example/works', {
    body: `<!doctype html><template>${works}</template><ol class="work index group"></ol>`,
  });
  const page = await openPage('untouched.example/works');
  await addValueStore(page);
  await loadModule(page, 'extensions/reading-assistant/tools/blocker/page-blocking.ts');

  const layoutTime = await measure(() =>
    page.evaluate(() => {
      const list = document.querySelector('ol')!;
      list.replaceChildren(document.querySelector('template')!.content.cloneNode(true));
      const start = performance.now();
      // Asking for the box forces the layout of the new list within the timed span.
      list.getBoundingClientRect();
      return performance.now() - start;
    }),
  );
  const judge = (count: number) =>
    measure(() =>
      page.evaluate((rules) => {
        GM_setValue('ao3_blocker_tags_black', rules);
        const start = performance.now();
        module.refreshBlocker();
        return performance.now() - start;
      }, createRules(count)),
    );
  const time = await judge(500);
  printRatio('the first layout of a listing, judging it by 500 rules', time, layoutTime);
  // A ratio near 10 means that the time grows in step with the number of rules.
  printRatio('judging by 500 rules, by 5,000', await judge(5000), time);
});

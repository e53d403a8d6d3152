import { expect, test } from 'vitest';
import { answer, loadModule, openPage } from '../harness/index.ts';
import { addValueStore } from './value-store.ts';

declare const module: typeof import('../../extensions/reading-assistant/translation/page/titles.ts');

const cases = [
  { title: '<h3 class="title"><a>Chapter 2</a></h3>' },
  { title: '<h3 class="title"><a>Chapter 2</a>: </h3>' },
  { title: '<h3 class="title">第 2 章</h3>' },
  {
    title: '<h3 class="title"><a>Chapter 2</a>: Home &amp; Sea</h3>',
    text: 'Home & Sea',
    shown: '<a>Chapter 2</a>: 家 &amp; 海',
  },
  { title: '<h3 class="title">Prologue</h3>', text: 'Prologue', shown: '家 &amp; 海' },
  {
    title: '<h2 class="title heading">Lamps <img alt="Restricted"></h2>',
    text: 'Lamps',
    shown: '家 &amp; 海',
  },
];

test('finds what of a title to translate, shows it, and gives the title back', async () => {
  answer('titles.example/', { body: '<!doctype html><body>' });
  const page = await openPage('titles.example');
  await addValueStore(page);
  await loadModule(page, 'extensions/reading-assistant/translation/page/titles.ts');
  const results = await page.evaluate(
    (titles) =>
      titles.map((markup) => {
        const parsed = new DOMParser().parseFromString(markup, 'text/html');
        document.body.replaceChildren(...parsed.body.childNodes);
        const title = document.body.firstElementChild!;
        const manager = module.TitleTranslationManager;
        const record = manager.getOrPrepareTitle(title, 'owner');
        const isTakenTwice = manager.getOrPrepareTitle(title, 'other') !== undefined;
        if (record) {
          manager.renderError(record, 'Timeout', () => {});
          manager.renderError(record, 'Timeout', () => {});
        }
        const failures = document.querySelectorAll('.translated-by-yarrowen-error').length;
        if (record) manager.renderSuccess(record, '家 &amp; 海。');
        const shown = title.querySelector('.ao3-translated-title')?.innerHTML;
        manager.clearForController('owner');
        const isRestored = document.body.innerHTML === markup;
        return { text: record?.originalText, shown, failures, isTakenTwice, isRestored };
      }),
    cases.map(({ title }) => title),
  );
  expect(results).toEqual(
    cases.map(({ text, shown }) => ({
      text,
      shown,
      failures: text ? 1 : 0,
      isTakenTwice: false,
      isRestored: true,
    })),
  );
});

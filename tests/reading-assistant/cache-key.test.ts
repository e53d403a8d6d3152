/*
 * Loads cache-key.ts into plain pages and calls its functions on real elements there, without the
 * extension around them. The tests ask which object of the site a text belongs to, which text
 * surrounds it, and which key its translation gets. loadModule has to run after each openPage and
 * before the first use of module in that page. The last test also fills a value store, because the
 * key depends on stored values.
 */
import { expect, test } from 'vitest';
import { answer, loadModule, openPage } from '../harness/index.ts';
import { addValueStore } from './value-store.ts';

/**
 * A type without a value: the name exists inside the page after loadModule, so it may be used in
 * page functions alone.
 */
declare const module: typeof import('../../extensions/reading-assistant/core/cache-key.ts');
const file = 'extensions/reading-assistant/core/cache-key.ts';

test('names the object of the site that a text belongs to', async () => {
  // Each i element is a place to ask from, in the order of the expected list. List entries are
  // named by their class or id, and the collection by its link, where the link to the user has to
  // be passed over. The chapter in the workskin has nothing of the kind and takes 42 from the
  // address.
  answer('keys.example/works/42/chapters/7', {
    body: `<!doctype html>
      <li class="work blurb work-123 user-9"><i id="work"></i></li>
      <li class="series blurb group series-5" id="series_5"><i id="series"></i></li>
      <li class="bookmark blurb" id="bookmark_77"><i id="bookmark"></i></li>
      <li class="tag-set blurb" id="tag_set_8"><i id="tags"></i></li>
      <li class="collection blurb"><h4 class="heading"><a href="/users/x">x</a>
        <a href="/collections/yule/works">Yule</a></h4><i id="collection"></i></li>
      <div id="workskin"><i id="chapter"></i></div><i id="elsewhere"></i>`,
  });
  const page = await openPage('keys.example/works/42/chapters/7');
  await loadModule(page, file);
  const scopes = await page.$$eval('i', (elements) => elements.map(module.getScopeId));
  expect(scopes).toEqual([
    'work_123',
    'series_5',
    'bookmark_77',
    'tag_set_8',
    'collection_yule',
    'work_42',
    'global',
  ]);
});

test('the text around a unit is the original one, translated or not', async () => {
  const original =
    '<p>One  paragraph</p><!-- -->two<p id="unit">Unit</p><p>A text of more than thirty characters</p>';
  // The same text after translation: translated paragraphs follow the originals, and one original
  // is wrapped together with an added word. None of the additions may get into the context.
  const translated = `<p>One  paragraph</p><p class="ao3-translated-content">一</p><!-- -->two
    <p id="unit">Unit</p><p class="ao3-translated-content">单元</p>
    <div><p class="ao3-original-content">A text of more than thirty characters</p>更多</div>`;
  const contexts = [];
  for (const body of [original, translated]) {
    answer('keys.example/context', { body: `<!doctype html><meta charset=utf-8>${body}` });
    const page = await openPage('keys.example/context');
    await loadModule(page, file);
    contexts.push(await page.$eval('#unit', (unit) => module.getLightweightCacheContext(unit)));
  }
  // prev joins the paragraph and the loose text after it, with the double space reduced to one.
  // next is cut after 30 characters, in the middle of "characters".
  const context = { prev: 'One paragraph two', next: 'A text of more than thirty cha' };
  expect(contexts).toEqual([context, context]);
});

test('any change of what shapes a translation changes its key, the order of rules does not', async () => {
  const page = await openPage('keys.example/context');
  await loadModule(page, file);
  const unit = { text: 'text', fromLang: 'en', toLang: 'zh-CN' };
  const params = { system_prompt: 's', user_prompt: 'u', temperature: 0 };
  const service = { id: 'openai', provider: { selectedModel: 'm', apiHost: 'https://a' }, params };
  const rules = [{ id: 'b' }, { id: 'a', content: 'x' }];
  const values = { ao3_post_replace_rules: rules };
  // A change replaces whole entries and does not merge into them. This is why the change of
  // temperature below repeats the other params, and why new rules take the place of the old ones.
  const getKey = async (change: { unit?: object; service?: object; values?: object } = {}) => {
    await addValueStore(page, { ...values, ...change.values });
    return page.evaluate(
      (text, translator) => module.buildStableCacheKey(text, translator),
      { ...unit, ...change.unit },
      { ...service, ...change.service },
    );
  };
  const key = await getKey();
  expect(key).toMatch(/^[\da-f]{64}$/);
  // toReversed returns a copy, so the rules keep their order for the keys that follow.
  expect(await getKey({ values: { ao3_post_replace_rules: rules.toReversed() } })).toBe(key);
  // Each entry differs from the base in one respect. The temperature '0' is text instead of a
  // number, and the last entry takes away the content of rule a.
  const changes = [
    { unit: { text: 'other' } },
    { unit: { scopeId: 'work_1' } },
    { unit: { context: { prev: 'x', next: '' } } },
    { unit: { toLang: 'ja' } },
    { service: { provider: null } },
    { service: { params: { ...params, temperature: '0' } } },
    { values: { ao3_glossary_state_version: 1 } },
    { values: { ao3_post_replace_rules: [{ id: 'a' }, { id: 'b' }] } },
  ];
  const keys = [];
  for (const change of changes) keys.push(await getKey(change));
  // Eight changes and the base have to give nine different keys. Counting them finds a change
  // without effect as well as two changes that share a key.
  expect(new Set([key, ...keys]).size).toBe(changes.length + 1);
});

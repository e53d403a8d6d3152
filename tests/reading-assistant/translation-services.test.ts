/*
 * Drives the translation pipeline in a browser page against services whose failures the tests
 * choose, and checks both the translations and the requests that were sent. Before each test,
 * storage and cache are emptied, a region with three units is served and the modules are loaded. A
 * test then stores its settings in the page, may call `setUp` again to choose a failure, and
 * translates. The handler that `setUp` installs records requests in `asked`, which the tests read
 * to tell a cached answer from a new request.
 */
import type { Page } from 'puppeteer-core';
import { beforeAll, beforeEach, describe, expect, test } from 'vitest';
import type { TranslateOptions } from '../../extensions/reading-assistant/translation/types.ts';
import {
  answer,
  evaluateInBackground,
  loadModule,
  openPage,
  requestsTo,
} from '../harness/index.ts';
import {
  addTranslationServices,
  type ChooseFailure,
  type Failure,
  type ServiceRequest,
} from '../stand-in-services/index.ts';
import { installWithExposedInterface, waitForInterface } from './exposed-interface.ts';
import { hurry } from './translated-page.ts';

declare const module: typeof import('./translation-modules.ts');

const site = 'archiveofourown.org/works/42';
/**
 * The default selector finds three units here: `p`, `li` and `td`. Between them they have nested
 * tags, an entity in an address, bracketed words that are text, and a cell that starts with a tag.
 */
const region = `<!doctype html><meta charset="utf-8"><div class="userstuff">
  <p>The <em>lamp</em> went out, <strong><a href="/users/x?a=1&amp;b=2" title="Me">&lt;Y/N&gt;</a></strong>.</p>
  <ul><li>One <b>item</b></li></ul>
  <table><tbody><tr><td><i>A</i> cell</td></tr></tbody></table>
</div>`;

let page: Page;
/**
 * Filled in order of arrival by the handler from `setUp`, and emptied only before each test. A
 * reply that a test sets directly with `answer` does not pass through that handler, so such tests
 * count with `requestsTo`.
 */
let asked: ServiceRequest[];

beforeAll(installWithExposedInterface);

beforeEach(async () => {
  // Storage is emptied before the page opens, so that the page does not start with settings from
  // the test before.
  await evaluateInBackground('yarrowen', () => browser.storage.local.clear());
  answer(site, { body: region });
  asked = [];
  setUp();
  page = await openPage(site);
  await loadModules();
  // The cache is emptied here and not in `loadModules`, since a test that loads the modules a
  // second time must still find whatever was cached.
  await page.evaluate(() => module.TranslationCacheDB.clear());
});

/**
 * Call this again after a navigation, which discards the page's globals. The interface has to be
 * there first, because the tests reach the settings through `GM_setValue` and `GM_getValue`.
 */
async function loadModules(): Promise<void> {
  await waitForInterface(page);
  await loadModule(page, 'tests/reading-assistant/translation-modules.ts');
  await page.evaluate(async () => {
    module.Logger.config.level = 'OFF';
    module.ProfileManager.init();
    await module.TranslationCacheDB.init();
  });
}

/**
 * A further call changes how the service answers but leaves `asked` as it is, so a count at the
 * end of a test covers the requests before and after the change. Returning undefined means a
 * proper answer.
 */
function setUp(chooseFailure: ChooseFailure = () => undefined): void {
  addTranslationServices(answer, (request) => {
    asked.push(request);
    return chooseFailure(request);
  });
}

const store = (values: Record<string, unknown>) =>
  page.evaluate((entries) => {
    for (const [key, value] of Object.entries(entries)) GM_setValue(key, value);
  }, values);

/** Gives the translations of the elements, or the failure of the whole batch. */
function translate(selector = '.userstuff :is(p, li, td)', options: TranslateOptions = {}) {
  // Elements and the result map cannot leave the page, so the units are looked up there and
  // reduced to strings, in the order of the elements.
  return page.evaluate(
    async (units, given) => {
      const elements = [...document.querySelectorAll(units)];
      // The given options are spread last, so a test can turn the rate limit on again.
      const batch = { skipRateLimit: true, ...given };
      try {
        const results = await module.translateParagraphs(elements, batch);
        return elements.map((element) => results.get(element)!.content);
      } catch (error) {
        // The two fields are copied into a plain object because an error does not keep its own
        // properties when it is sent out of the page.
        const { type, message } = error as InstanceType<typeof module.TranslationError>;
        return { type, message };
      }
    },
    selector,
    options,
  );
}

test.each([
  ['google_translate', 'Google'],
  ['bing_translator', 'Microsoft'],
  ['anthropic', 'Anthropic'],
  ['cerebras_ai', 'Cerebras'],
  ['deepseek_ai', 'DeepSeek'],
  ['google_ai', 'Google AI'],
  ['groq_ai', 'Groq'],
  ['modelscope_ai', 'ModelScope'],
  ['openai', 'OpenAI'],
  ['siliconflow', 'SiliconFlow'],
  ['together_ai', 'Together'],
  ['zhipu_ai', 'Zhipu'],
  ['custom_1', 'Own'],
])('%s translates a region and keeps its markup', async (service, name) => {
  // The custom service gets an empty list of keys, so its case also shows that such a service
  // works without one.
  await store({
    transEngine: service,
    [`${service}_keys_array`]: service === 'custom_1' ? [] : ['key'],
    custom_services_list: [
      {
        id: 'custom_1',
        name: 'Own',
        url: 'https://models.example/v1/chat/completions',
        models: ['m'],
      },
    ],
  });
  // The mark stands before the first text of a unit, which for the cell is inside `<i>`. It names
  // the service, so a reply from the wrong one would fail.
  expect(await translate()).toEqual([
    `【${name} 译】The <em>lamp</em> went out, <strong><a href="/users/x?a=1&amp;b=2" title="Me">&lt;Y/N&gt;</a></strong>.`,
    `【${name} 译】One <b>item</b>`,
    `<i>【${name} 译】A</i> cell`,
  ]);
});

describe('with a language model', () => {
  // Runs after the outer `beforeEach`, so the page and its interface are ready when the settings
  // are stored.
  beforeEach(() => store({ transEngine: 'openai', openai_keys_array: ['key'] }));

  /** Has the service give these translations, whatever it is asked. */
  const answerWith = (...texts: string[]) => {
    // Ids count from zero by position: `answerWith('甲', '')` gives unit 0 a text and unit 1 an
    // empty one.
    const translations = texts.map((trans, id) => ({ id, trans }));
    const message = { content: JSON.stringify({ translations }) };
    answer('api.openai.com/v1/chat/completions', {
      body: JSON.stringify({ choices: [{ message }] }),
    });
  };

  test('a name that is spread over tags comes back in them', async () => {
    // The term covers `The <em>lamp</em>`, so it has to be matched across a tag. The dot divides
    // the translation: 那盏 stays before the tag and 灯 goes into it.
    await store({ ao3_custom_glossaries: [{ name: '灯', sensitive: 'The lamp=那盏·灯' }] });
    const [text] = (await translate('p')) as string[];
    expect(text).toMatch(/^【OpenAI 译】那盏·<em>灯<\/em>\s?went out/);
    // The service sees one placeholder with five digits in place of both words and the tag.
    expect(asked[0]?.texts[0]).toMatch(/^ytr_\d{5} went out/);
  });

  test('each of three keys is tried once, in order', async () => {
    // The first two keys fail in different ways and the third answers, so `spare` must not appear
    // among the requests.
    await store({ openai_keys_array: ['dead', 'busy', 'good', 'spare'] });
    const failures: Record<string, Failure> = { dead: 'wrong-key', busy: 'rate-limit' };
    setUp(({ key }) => failures[key]);
    expect(await translate()).toHaveLength(3);
    expect(asked.map(({ key }) => key)).toEqual(['dead', 'busy', 'good']);
  });

  test('an overload pauses every batch', async () => {
    setUp(() => 'overload');
    const kinds = await page.evaluate(async () => {
      let isOver = false;
      // `skipRateLimit` is left out here, so that the batches heed the pause.
      const options = { isCancelled: () => isOver };
      const start = (selector: string) =>
        module
          .translateParagraphs([...document.querySelectorAll(selector)], options)
          .catch((error: InstanceType<typeof module.TranslationError>) => error.type);
      const isPaused = () => {
        // The pause is kept in a stored value. Asking for more than ten seconds ahead tells the
        // pause after an overload from a short wait.
        const bucket = GM_getValue('ao3_token_bucket_openai', { blockedUntil: 0 });
        return bucket.blockedUntil > Date.now() + 10_000;
      };
      const first = start('p');
      // The other batches start only once the pause is in force; otherwise they could send
      // requests before it.
      while (!isPaused()) await new Promise((resolve) => setTimeout(resolve, 50));
      const others = [start('li'), start('td')];
      // Cancelling after 1.5 seconds ends all three batches long before the pause does, and the
      // single request shows that none of them got through.
      setTimeout(() => (isOver = true), 1500);
      return Promise.all([first, ...others]);
    });
    expect(kinds).toEqual(['user_cancelled', 'user_cancelled', 'user_cancelled']);
    expect(asked).toHaveLength(1);
  });

  test('a chapter comes back in order, though large batches break', async () => {
    // Batches of four or more texts get broken JSON, so a batch of five has to be split before it
    // can succeed.
    setUp(({ texts }) => (texts.length > 3 ? 'cut-off-json' : undefined));
    await page.goto('https://archiveofourown.org/works/1002/chapters/2002');
    await loadModules();
    const pairs = await page.evaluate(async () => {
      /** Asks for the halves of a batch that failed, as whoever drives the pipeline does. */
      const drive = async (batch: Element[]): Promise<string[]> => {
        try {
          const results = await module.translateParagraphs(batch, { skipRateLimit: true });
          return [...results.values()].map(({ content }) => content);
        } catch (error) {
          // A single unit must not be split: its first half would be the same batch, and the
          // recursion would not end.
          if (batch.length === 1) throw error;
          // Five units become three and two, both small enough to succeed. This gives the request
          // sizes 5, 3 and 2 expected below.
          const half = Math.ceil(batch.length / 2);
          return [...(await drive(batch.slice(0, half))), ...(await drive(batch.slice(half)))];
        }
      };
      const units = [...document.querySelectorAll('[role="article"] :is(p, li)')].slice(0, 20);
      const texts: string[] = [];
      for (let i = 0; i < units.length; i += 5) texts.push(...(await drive(units.slice(i, i + 5))));
      // Spacing may differ after a translation, so it is removed on both sides. The mark loses its
      // space too, which is why it is written 【OpenAI译】 below.
      const squeeze = (text: string) => text.replace(/\s+/g, '');
      return units.map((unit, i) => [squeeze(unit.innerHTML), squeeze(texts[i] ?? '')]);
    });
    // Without this check, a page with no matching units would pass, as the loop below would have
    // nothing to compare.
    expect(pairs).toHaveLength(20);
    for (const [source, text] of pairs) expect(text?.replace('【OpenAI译】', '')).toBe(source);
    expect(asked.slice(0, 3).map(({ texts }) => texts.length)).toEqual([5, 3, 2]);
  });

  test('a second run answers from the cache', async () => {
    const first = await translate();
    expect(await translate()).toEqual(first);
    expect(asked).toHaveLength(1);
  });

  test.each<Failure>(['ids-out-of-order', 'code-fence'])(
    'a reply with %s is read',
    async (kind) => {
      setUp(() => kind);
      const texts = (await translate()) as string[];
      // Each unit contains just one of these words, so the list shows whether the replies were
      // matched to units by id and not by position.
      expect(texts.map((text) => /lamp|item|cell/.exec(text)?.[0])).toEqual([
        'lamp',
        'item',
        'cell',
      ]);
    },
  );

  test.each<[Failure, string | undefined]>([
    ['ids-from-one', 'validation_failed'],
    ['cut-off-json', 'validation_failed'],
    ['wrong-key', 'fatal_error'],
  ])('a reply with %s fails the batch, and nothing is cached', async (kind, type) => {
    setUp(() => kind);
    expect(await translate()).toMatchObject({ type });
    setUp();
    await loadModules();
    expect(await translate()).toHaveLength(3);
    // One request for the failure and one after it: the failed batch was not sent again by itself,
    // and nothing of it came from the cache.
    expect(asked).toHaveLength(2);
  });

  test('a unit that the service left out fails alone and is asked for again', async () => {
    answerWith('甲', '');
    expect(await translate('p, li')).toEqual(['甲', '底层异常：翻译结果丢失']);
    // Only the second unit is sent now, as 甲 comes from the cache. It is therefore unit 0 of the
    // new request, and one text is enough.
    answerWith('乙');
    expect(await translate('p, li')).toEqual(['甲', '乙']);
  });

  const setItem = (markup: string) =>
    page.$eval(
      'li',
      (item, text) => {
        const { body } = new DOMParser().parseFromString(text, 'text/html');
        item.replaceChildren(...body.childNodes);
      },
      markup,
    );

  test.each([
    '<img alt="The word &quot;end&quot; on a door"> 【OpenAI 译】Fin',
    '【OpenAI 译】Write <code>&lt;em&gt;</code> for <em>stress</em>.',
    '【OpenAI 译】🏳️‍🌈 می‌خواهم',
  ])('%s survives', async (translation) => {
    // The parameter is the expected result, and the source is the same without the mark. The cases
    // cover words in an attribute, tag names as text, and invisible joiners in an emoji and in
    // Persian.
    await setItem(translation.replace('【OpenAI 译】', ''));
    expect(await translate('li')).toEqual([translation]);
  });

  test.each([
    { source: 'Note: I own none of them.', text: '说明：我不拥有这些角色。' },
    { source: '1. Wake up (note: slowly)', text: '1. 醒来（注：慢慢地）' },
  ])('$text is no debris where the work says so', async ({ source, text }) => {
    await setItem(source);
    answerWith(text);
    expect(await translate('li')).toEqual([text]);
    // The second call is answered from the cache, so a stored text must also keep its 说明 or 注 when
    // it is read back.
    expect(await translate('li')).toEqual([text]);
    expect(requestsTo('api.openai.com')).toHaveLength(1);
  });

  test('tags that the text names stay text, whatever the service makes of them', async () => {
    setUp(() => 'unescaped-brackets');
    const text = 'Write <code>&lt;em&gt;</code> for <em>stress</em>. &lt;Em, are you there?&gt;';
    await setItem(text);
    expect(await translate('li')).toEqual([`【OpenAI 译】${text}`]);
    // The brackets have to leave the page as entities, since the reply is judged against a source
    // in which they are text.
    expect(asked[0]?.texts[0]).toContain('&lt;Em, are you there?&gt;');
  });

  test('tags that the service escapes are tags again, unless the text names them', async () => {
    setUp(() => 'escaped-markup');
    // `<em>` and `<a>` are tags in the source and must become tags again, while `&lt;/b&gt;` looks
    // like a tag but belongs to the text.
    const text =
      'One <em>item</em> <a href="/a?b=1&amp;c=2" title="C">of</a> &lt;Y/N&gt; &lt;/b&gt;';
    await setItem(text);
    expect(await translate('li')).toEqual([`【OpenAI 译】${text}`]);
  });

  test('preformatted lines stay lines', async () => {
    await setItem('<pre>The tide\n\n    goes <em>out</em></pre>');
    answerWith('潮水\n\n    退 <em>去</em>');
    // The line breaks and the indent stay, but the space between 退 and the tag goes.
    expect(await translate('pre')).toEqual(['潮水\n\n    退<em>去</em>']);
  });

  test('the reader’s corrections change texts and no addresses', async () => {
    // The rules also match the tag names `a` and `strong` and the `lamp` in the address, so
    // replacing in the markup as a string would break both.
    const content = 'lamp：灯, a：一, strong：强';
    await store({ ao3_post_replace_rules: [{ id: '1', name: '', content, enabled: true }] });
    await setItem('<a href="/a/lamp">lamp</a> <strong>strong</strong>');
    answerWith('<a href="/a/lamp/">lamp</a><strong>strong</strong>');
    expect(await translate('li')).toEqual(['<a href="/a/lamp">灯</a><strong>强</strong>']);
  });

  test('what the page does to a unit meanwhile is no matter', async () => {
    const texts = await page.evaluate(async () => {
      const item = document.querySelector('li')!;
      const results = module.translateParagraphs([item], { skipRateLimit: true });
      // This runs before the promise is awaited, so the pipeline must have taken the unit's
      // content by the time its call returns.
      item.textContent = '翻译中';
      return [...(await results).values()].map(({ content }) => content);
    });
    expect(texts).toEqual(['【OpenAI 译】One <b>item</b>']);
  });

  test('another model’s translation is not cached under the first one’s name', async () => {
    await store({ openai_keys_array: ['busy', 'good'], openai_model: 'first' });
    setUp(({ key }) => (key === 'busy' ? 'rate-limit' : undefined));
    await page.evaluate(async () => {
      const units = [...document.querySelectorAll('li')];
      const results = module.translateParagraphs(units, { skipRateLimit: true });
      // The index moves when `busy` is refused. The model is then changed while the batch is still
      // running.
      while (GM_getValue('openai_key_index', 0) === 0) {
        await new Promise((resolve) => setTimeout(resolve, 5));
      }
      GM_setValue('openai_model', 'second');
      await results;
    });
    await store({ openai_model: 'first' });
    await translate('li');
    // The third request is the proof: under `first`, the answer that arrived after the change is
    // not found in the cache.
    expect(asked.map(({ key }) => key)).toEqual(['busy', 'good', 'good']);
  });

  test('the answer to a cancelled batch is cached', async () => {
    const type = await page.evaluate(async () => {
      const units = [...document.querySelectorAll('li')];
      let isCancelled = false;
      const options = { skipRateLimit: true, isCancelled: () => isCancelled };
      const results = module.translateParagraphs(units, options);
      // The index is unset until the batch has chosen a key, so the cancellation comes after the
      // work has begun and not before it.
      while (GM_getValue('openai_key_index') === undefined) {
        await new Promise((resolve) => setTimeout(resolve, 5));
      }
      isCancelled = true;
      return results.catch((error: InstanceType<typeof module.TranslationError>) => error.type);
    });
    expect(type).toBe('user_cancelled');
    expect(await translate('li')).toEqual(['【OpenAI 译】One <b>item</b>']);
    expect(asked).toHaveLength(1);
  });

  test('a request that hangs after its run was ended is made anew', async () => {
    setUp(() => 'no-answer');
    await hurry(page);
    await page.evaluate(() => {
      let isCancelled = false;
      const options = { skipRateLimit: true, isCancelled: () => isCancelled };
      void module.translateParagraphs([...document.querySelectorAll('li')], options);
      // The flag lives in the page, so a function on `window` is needed to set it from a later
      // `evaluate`.
      Object.assign(window, { cancel: () => (isCancelled = true) });
    });
    // The request must have been sent before the run is cancelled, or there would be nothing left
    // hanging.
    await expect.poll(() => asked.length).toBe(1);
    await page.evaluate('cancel()');
    setUp();
    const start = Date.now();
    expect(await translate('li')).toEqual(['【OpenAI 译】One <b>item</b>']);
    expect(asked).toHaveLength(2);
    // The request itself ends after three minutes, here nine seconds.
    expect(Date.now() - start).toBeLessThan(6000);
  });

  test('a service that was deleted is reported at once', async () => {
    // No service with this id is stored, so the batch fails on its configuration.
    await store({ transEngine: 'custom_2' });
    const message = '未能找到服务 "custom_2" 的配置信息。';
    expect(await translate('li')).toEqual({ type: 'fatal_error', message });
  });

  test('separators stay as they are and cost nothing', async () => {
    await page.$eval('.userstuff', (element) => {
      element.replaceChildren(
        ...['***', ' ——— ', '* * *'].map((text) => {
          const paragraph = document.createElement('p');
          paragraph.textContent = text;
          return paragraph;
        }),
        document.createElement('hr'),
      );
    });
    // `***`, the dashes and the rule come back without a mark, so they were not sent. `* * *` has
    // spaces between its signs and does go to the service.
    expect(await translate('p, hr')).toEqual(['***', ' ——— ', '【OpenAI 译】* * *', '']);
    expect(asked.map(({ texts }) => texts)).toEqual([['* * *']]);
  });
});

test('brackets that Google takes out of their entities stay text', async () => {
  // No service is chosen in this test, so the default one has to use this address. The reply
  // replaces the one from `setUp`.
  answer('translate-pa.googleapis.com/v1/translateHtml', {
    type: 'application/json',
    body: JSON.stringify([['<p><em>灯</em>灭了，<Y/N>。</p>']]),
  });
  expect(await translate('p')).toEqual(['<em>灯</em>灭了，&lt;Y/N&gt;。']);
});

test.each(['google_translate', 'openai'])('%s cannot run anything in the page', async (service) => {
  await store({ transEngine: service, openai_keys_array: ['key'] });
  setUp(() => 'hostile-markup');
  const texts = (await translate()) as string[];
  expect(texts[1]).toMatch(/^【\S+ 译】ClickOne <b>item<\/b>$/);
  const attacked = await page.evaluate(async (markup) => {
    // The nodes are put into the live page because handlers in markup, such as one for a failed
    // image, take effect there. The wait gives such events time to fire.
    const { body } = new DOMParser().parseFromString(markup, 'text/html');
    document.body.append(...body.childNodes);
    await new Promise((resolve) => setTimeout(resolve, 100));
    return 'attacked' in window;
  }, texts.join(''));
  expect(attacked).toBe(false);
});

import { beforeAll, expect, test, vi } from 'vitest';
import { stubValueStore } from '../core/stub-value-store.ts';
import { normalizeAllApiKeys } from './normalize-api-keys.ts';

beforeAll(() => {
  vi.stubGlobal('document', new EventTarget());
  vi.spyOn(console, 'log').mockImplementation(() => {});
});

test('every key list follows its text, and one without a text stays', () => {
  const store = stubValueStore({
    custom_services_list: [{ id: 'custom_1' }],
    custom_1_keys_string: 'a，b, ,a',
    openai_keys_string: ' ',
    openai_keys_array: ['old'],
    groq_ai_keys_array: ['kept'],
  });
  normalizeAllApiKeys();
  expect(store).toMatchObject({
    custom_1_keys_array: ['a', 'b', 'a'],
    openai_keys_array: [],
    groq_ai_keys_array: ['kept'],
  });
});

test('a list that matches its text is not written over what other tabs have stored', () => {
  stubValueStore({ openai_keys_string: 'a, b', openai_keys_array: ['a', 'b'] });
  const write = vi.fn<typeof GM_setValue>();
  vi.stubGlobal('GM_setValue', write);
  normalizeAllApiKeys();
  expect(write).not.toHaveBeenCalled();
});

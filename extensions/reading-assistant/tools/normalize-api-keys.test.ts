import { expect, test, vi } from 'vitest';
import { stubValueStore } from '../core/stub-value-store.ts';
import { normalizeAllApiKeys } from './normalize-api-keys.ts';

test('every key list follows its text, and one without a text stays', () => {
  vi.stubGlobal('document', new EventTarget());
  vi.spyOn(console, 'log').mockImplementation(() => {});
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

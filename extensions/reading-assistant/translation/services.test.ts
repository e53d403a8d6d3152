/*
 * Checks how a stored choice becomes the service in force and how `getProviderById` describes it.
 * Each test fills a stubbed value store first, because both functions read the store whenever they
 * are called.
 */
import { describe, expect, test } from 'vitest';
import { engineMenuConfig, getProviderById, getValidEngineName } from './services.ts';
import { stubValueStore } from '../core/stub-value-store.ts';

// "constructor" would pass an `in` check through the object's prototype, so the lookup must count
// own keys only. The custom id is accepted by its prefix alone, although no such service is stored
// here.
test.each([
  { stored: undefined, inForce: 'google_translate' },
  { stored: '', inForce: 'google_translate' },
  { stored: 'a_removed_service', inForce: 'google_translate' },
  { stored: 'constructor', inForce: 'google_translate' },
  { stored: 'deepseek_ai', inForce: 'deepseek_ai' },
  { stored: 'custom_1700000000000', inForce: 'custom_1700000000000' },
])('uses $inForce when "$stored" is chosen', ({ stored, inForce }) => {
  stubValueStore(stored === undefined ? {} : { transEngine: stored });
  expect(getValidEngineName()).toBe(inForce);
});

describe('getProviderById', () => {
  // The row for adding a service is in the menu but has no endpoint, so it gives null. "custom_1"
  // goes to the user's own services, and the empty store has none.
  test.each(['', 'add_new_custom', 'toString', 'custom_1'])('knows no service "%s"', (id) => {
    stubValueStore();
    expect(getProviderById(id)).toBeNull();
  });

  test('describes a built-in service with its first model until another is chosen', () => {
    stubValueStore({ openai_keys_string: 'a, b' });
    expect(getProviderById('openai')).toMatchObject({
      name: 'OpenAI',
      providerType: 'openai',
      apiHost: 'https://api.openai.com/v1/chat/completions',
      apiKey: 'a, b',
      selectedModel: 'gpt-5.5-pro-2026-04-23',
      isCustom: false,
    });
    // The chosen model is not in the built-in list and must still be returned as it is.
    stubValueStore({ openai_model: 'a-model-from-the-service' });
    expect(getProviderById('openai')?.selectedModel).toBe('a-model-from-the-service');
  });

  test('gives machine translation no model', () => {
    stubValueStore();
    expect(getProviderById('google_translate')).toMatchObject({ models: [], selectedModel: null });
  });

  test("describes a service of the user's own", () => {
    const url = 'https://models.example/v1/chat/completions';
    stubValueStore({
      custom_services_list: [
        { id: 'custom_1', name: 'Mine', url, models: ['m1', 'm2'] },
        { id: 'custom_2', name: 'Unfinished' },
      ],
      active_model_for_custom_1: 'm2',
    });
    // The stored choice "m2" takes precedence over "m1", the first in the list.
    expect(getProviderById('custom_1')).toMatchObject({
      name: 'Mine',
      providerType: 'openai-compatible',
      apiHost: url,
      models: ['m1', 'm2'],
      selectedModel: 'm2',
      isCustom: true,
    });
    // An entry without an address or models is still described, with empty values in their place.
    expect(getProviderById('custom_2')).toMatchObject({
      apiHost: '',
      models: [],
      selectedModel: null,
    });
  });
});

test('every language-model service can be reached and has a first model', () => {
  stubValueStore();
  // Needing an API key is what sets the language models apart from machine translation in the
  // menu.
  const services = Object.keys(engineMenuConfig).filter(
    (id) => engineMenuConfig[id]!.requiresApiKey,
  );
  // Without a fixed count, a filter that found nothing would let the loop below pass unchecked.
  // The number changes when a service is added or removed.
  expect(services).toHaveLength(10);
  for (const id of services) {
    const provider = getProviderById(id);
    // The second argument puts the service's id into the failure message.
    expect(provider?.apiHost, id).toMatch(/^https:/);
    expect(provider?.selectedModel, id).toBeTruthy();
  }
});

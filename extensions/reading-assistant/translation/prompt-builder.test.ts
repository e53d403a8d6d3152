/*
 * Checks the prompts that `PromptBuilder` assembles from a stubbed profile, the built-in texts and
 * the units of a batch. The `build` helper sets the profile's parameters, so each test can swap in
 * its own prompt or language. The last test also walks the example table to confirm that the
 * listed target languages have usable entries.
 */
import { beforeAll, expect, test } from 'vitest';
import { Logger } from '../core/logger.ts';
import { stubValueStore } from '../core/stub-value-store.ts';
import { ALL_LANG_OPTIONS } from './languages.ts';
import { PromptBuilder } from './prompt-builder.ts';
import { PROMPT_EXAMPLE_OUTPUTS } from './prompt-examples.ts';

beforeAll(() => {
  Logger.config.level = 'OFF';
});

function build(params = {}, texts = ['Hi'], toLang = 'zh-CN') {
  stubValueStore({ ao3_translation_profiles: [{ id: 'profile_default', services: [], params }] });
  // The builder reads nothing but `innerHTML` from a unit, so a plain object can stand in for an
  // element.
  const units = texts.map((innerHTML) => ({ innerHTML }) as Element);
  return PromptBuilder.build(units, 'auto', toLang, 'openai');
}

test('names the languages and shows an example in the target language', () => {
  const { systemPrompt } = build();
  expect(systemPrompt).toContain('fluent in Simplified Chinese (简体中文)');
  expect(systemPrompt).toContain('fanfiction from the original language.');
  expect(systemPrompt).toContain('by five digits (e.g., `ytr_12345`)');
  expect(systemPrompt).toContain('"trans": "这是<em>第一个</em>句子。"');
  // Catches a place that was left unfilled; the braces of the JSON examples don't match, as no
  // bare word fills them.
  expect(systemPrompt).not.toMatch(/\{[a-zA-Z]+\}/);
});

test('sends the units as they are, whatever they hold', () => {
  // The first two would change if a fill read replacement patterns or ran again after the units
  // were put in.
  const texts = ['$& $$ $1', '{toLangName} {numberedText}', '“<em>é</em>”\n"\\'];
  const { userPrompt } = build(undefined, texts);
  const start = userPrompt.indexOf('[');
  expect(userPrompt.slice(0, start)).toBe(
    'Translate the following JSON array to Simplified Chinese (简体中文) (output JSON only):\n\n',
  );
  expect(JSON.parse(userPrompt.slice(start))).toEqual(texts.map((text, id) => ({ id, text })));
  // Parsing would also accept escaped characters, so this looks at the raw prompt.
  expect(userPrompt).toContain('“<em>é</em>”');
});

// A blank prompt falls back to the built-in one, a prompt without the place gets the directives
// after a blank line, and one with the place has them filled in there.
test.each([
  { prompt: ' \n', start: 'You are a professional translator' },
  { prompt: ' Translate. \n', start: 'Translate.\n\n### CRITICAL' },
  { prompt: '{systemDirectives}!', start: '### CRITICAL' },
])('adds the reply contract to the prompt "$prompt"', ({ prompt, start }) => {
  const { systemPrompt } = build({ system_prompt: prompt });
  expect(systemPrompt.startsWith(start)).toBe(true);
  expect(systemPrompt.match(/### CRITICAL/g)).toHaveLength(1);
});

test.each([
  { prompt: ' Translate this: ', start: 'Translate this:\n\n[' },
  { prompt: '{numberedText}!', start: '[' },
  { prompt: '', start: 'Translate the following JSON array' },
])('sends the units with the prompt "$prompt"', ({ prompt, start }) => {
  const { userPrompt } = build({ user_prompt: prompt });
  expect(userPrompt.startsWith(start)).toBe(true);
  // Exactly one match shows that the units are neither dropped nor both filled in and appended.
  expect(userPrompt.match(/"text": "Hi"/g)).toHaveLength(1);
});

test('has an example for every target language, with its tags and its placeholder', () => {
  // English has no entry of its own and uses the default, which the last line of this test covers.
  for (const [code] of ALL_LANG_OPTIONS.filter(([language]) => language !== 'en')) {
    const [first, rule, name] = PROMPT_EXAMPLE_OUTPUTS[code] ?? [];
    expect(first?.trans, code).toMatch(/<em>.+<\/em>/);
    expect(rule?.trans, code).toBe('---');
    expect(name?.trans, code).toContain('ytr_12345');
    // Both sentences must end with the same mark, or both with none, as in Thai, where each side
    // is undefined.
    const [firstEnd, nameEnd] = [first, name].map((item) => item?.trans.match(/[.。।۔]$/)?.[0]);
    expect(nameEnd, code).toBe(firstEnd);
  }
  expect(build(undefined, [], 'en').systemPrompt).toContain('"trans": "Her name is ytr_12345."');
});

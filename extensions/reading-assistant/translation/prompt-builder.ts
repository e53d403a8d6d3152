import { getLanguageName } from './languages.ts';
import { BASE_AI_PARAMS, ProfileManager } from './parameter-profiles.ts';
import { generatePromptExample, getSystemDirectives } from './prompt-texts.ts';
import type { PromptPayload, TranslationParams } from './types.ts';

export const PromptBuilder = {
  /** Fills the prompts of the service's profile for one batch of prepared units. */
  build(units: Element[], fromLang: string, toLang: string, service: string): PromptPayload {
    const fromLangName = getLanguageName(fromLang);
    const toLangName = getLanguageName(toLang);
    const params = ProfileManager.getParamsByEngine(service);
    const directives = fill(
      getSystemDirectives(),
      '{exampleOutput}',
      generatePromptExample(toLang),
    );
    const systemPrompt = fill(
      fill(getPrompt(params, 'system_prompt'), '{fromLangName}', fromLangName),
      '{toLangName}',
      toLangName,
    );
    const userPrompt = fill(getPrompt(params, 'user_prompt'), '{toLangName}', toLangName);
    const batch = units.map((unit, id) => ({ id, text: unit.innerHTML }));
    return {
      systemPrompt: fillOrAdd(systemPrompt, '{systemDirectives}', directives),
      // The units come last, so that nothing is filled in inside their text.
      userPrompt: fillOrAdd(userPrompt, '{numberedText}', JSON.stringify(batch, null, 2)),
      temperature: params.temperature,
      reasoningEffort: params.reasoning_effort,
    };
  },
};

/** The built-in prompt stands in for one that the reader has emptied. */
function getPrompt(params: TranslationParams, name: 'system_prompt' | 'user_prompt'): string {
  return params[name].trim() ? params[name] : BASE_AI_PARAMS[name];
}

/** A reader's own prompt may leave the place out; the service needs the value all the same. */
function fillOrAdd(prompt: string, place: string, value: string): string {
  return prompt.includes(place) ? fill(prompt, place, value) : `${prompt.trim()}\n\n${value}`;
}

/** A function as replacement puts "$&" and the like in as they stand. */
function fill(template: string, place: string, value: string): string {
  return template.replaceAll(place, () => value);
}

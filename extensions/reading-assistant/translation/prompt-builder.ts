import { getLanguageName } from './languages.ts';
import { ProfileManager } from './parameter-profiles.ts';
import { generatePromptExample, getSystemDirectives } from './prompt-texts.ts';
import type { PromptPayload } from './types.ts';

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
      fill(params.system_prompt, '{fromLangName}', fromLangName),
      '{toLangName}',
      toLangName,
    );
    const batch = units.map((unit, id) => ({ id, text: unit.innerHTML }));
    return {
      systemPrompt: addDirectives(systemPrompt, directives),
      // The units come last, so that nothing is filled in inside their text.
      userPrompt: fill(
        fill(params.user_prompt, '{toLangName}', toLangName),
        '{numberedText}',
        JSON.stringify(batch, null, 2),
      ),
      temperature: params.temperature,
      reasoningEffort: params.reasoning_effort,
    };
  },
};

const DIRECTIVES_PLACE = '{systemDirectives}';

/** A profile's own prompt may leave the directives out; the service needs them all the same. */
function addDirectives(systemPrompt: string, directives: string): string {
  return systemPrompt.includes(DIRECTIVES_PLACE)
    ? fill(systemPrompt, DIRECTIVES_PLACE, directives)
    : `${systemPrompt.trim()}\n\n${directives}`;
}

/** A function as replacement puts "$&" and the like in as they stand. */
function fill(template: string, place: string, value: string): string {
  return template.replaceAll(place, () => value);
}

/*
 * Brings values stored under old keys into the present structures: lists of replacement rules and
 * glossaries, key lists for the services, and current model names. Each step looks first at what
 * is stored under the new key and leaves existing data alone, apart from filling in a missing
 * part, so a repeated run does no harm. The steps share nothing but the value store.
 */
import { splitApiKeys } from '../split-api-keys.ts';

export function normalizeBasicStructures(): void {
  migrateReplacementRules();
  migrateGlossaries();
  migrateKeys();
  renameGoogleModels();
}

/**
 * A rule text becomes the first entry of a list and is selected. Only without such a text is the
 * older map looked at: { a: 'b' } becomes { singleRules: { a: 'b' }, multiPartRules: [] }. A map
 * that already has singleRules is not wrapped again.
 */
function migrateReplacementRules(): void {
  if (GM_getValue('ao3_post_replace_rules') !== undefined) return;
  const content = GM_getValue('ao3_post_replace_string');
  if (content) {
    const id = `replace_${Date.now()}`;
    GM_setValue('ao3_post_replace_rules', [{ id, name: '默认', content, enabled: true }]);
    GM_setValue('ao3_post_replace_selected_id', id);
    GM_setValue('ao3_post_replace_edit_mode', 'settings');
    return;
  }
  const singleRules = GM_getValue('ao3_post_replace_map');
  if (isRecord(singleRules) && !Object.hasOwn(singleRules, 'singleRules')) {
    GM_setValue('ao3_post_replace_map', { singleRules, multiPartRules: [] });
  }
}

function migrateGlossaries(): void {
  const glossaries = GM_getValue('ao3_custom_glossaries');
  if (glossaries !== undefined) return enableOlderGlossaries(glossaries);

  // With ||, an empty string also falls back to the older form of the same data.
  const sensitive = GM_getValue('ao3_local_glossary_string') || joinLegacyTerms();
  const forbiddenTerms = GM_getValue('ao3_local_forbidden_terms');
  const forbidden =
    GM_getValue('ao3_local_forbidden_string') ||
    (Array.isArray(forbiddenTerms) ? forbiddenTerms.join(', ') : '');
  if (sensitive || forbidden) {
    const id = `local_${Date.now()}`;
    const glossary = { id, name: '默认', sensitive, insensitive: '', forbidden, enabled: true };
    GM_setValue('ao3_custom_glossaries', [glossary]);
  }
  // The new glossary is stored before this, so an interruption loses no terms. The old keys go
  // even if they held nothing to take over.
  for (const key of [
    'ao3_local_glossary_string',
    'ao3_local_glossary',
    'ao3_translation_glossary',
    'ao3_local_forbidden_string',
    'ao3_local_forbidden_terms',
  ]) {
    GM_deleteValue(key);
  }
}

function enableOlderGlossaries(glossaries: unknown): void {
  if (!Array.isArray(glossaries)) return;
  const isComplete = (glossary: Record<string, unknown>) => glossary.enabled !== undefined;
  // Also true of an empty list. Without this check every run would write the list again.
  if (glossaries.every(isComplete)) return;
  GM_setValue(
    'ao3_custom_glossaries',
    glossaries.map((glossary) =>
      isComplete(glossary) ? glossary : { ...glossary, enabled: true },
    ),
  );
}

function joinLegacyTerms(): string {
  // The second key counts only if the first holds nothing: an empty record under the first gives
  // an empty text. { fluff: '甜文', angst: '虐' } gives "fluff:甜文, angst:虐".
  const terms = GM_getValue('ao3_local_glossary') ?? GM_getValue('ao3_translation_glossary');
  if (!isRecord(terms)) return '';
  return Object.entries(terms)
    .map(([term, translation]) => `${term}:${String(translation)}`)
    .join(', ');
}

const SERVICES_WITH_ONE_KEY = [
  'zhipu_ai',
  'deepseek_ai',
  'groq_ai',
  'together_ai',
  'cerebras_ai',
  'modelscope_ai',
];

function migrateKeys(): void {
  for (const service of SERVICES_WITH_ONE_KEY) {
    // For zhipu_ai the old key is zhipu_api_key, and the new ones start with zhipu_ai_keys.
    const legacyKey = `${service.split('_')[0]}_api_key`;
    const text = GM_getValue(legacyKey, '');
    if (!text || GM_getValue(`${service}_keys_string`) !== undefined) continue;
    GM_setValue(`${service}_keys_string`, text);
    GM_setValue(`${service}_keys_array`, splitApiKeys(text));
    GM_deleteValue(legacyKey);
  }
  // After the loop, so that a key from zhipu_api_key takes precedence; chatglm_api_key then stays
  // where it is.
  const zhipuKey = GM_getValue('chatglm_api_key');
  if (zhipuKey && GM_getValue('zhipu_ai_keys_string') === undefined) {
    GM_setValue('zhipu_ai_keys_string', zhipuKey);
    GM_setValue('zhipu_ai_keys_array', [zhipuKey]);
    GM_deleteValue('chatglm_api_key');
  }
  joinGoogleKeys();
}

/**
 * Works from the list to the text, the reverse of the other services. A text that is not empty
 * wins over the list.
 */
export function joinGoogleKeys(): void {
  const keys = GM_getValue('google_ai_keys_array');
  if (!Array.isArray(keys) || GM_getValue('google_ai_keys_string')) return;
  GM_setValue('google_ai_keys_string', keys.join(', '));
}

function renameGoogleModels(): void {
  const model = GM_getValue('google_ai_model');
  // Compares whole names, so the "-lite" model does not match here, and other models stay as
  // chosen.
  if (model === 'gemini-2.5-flash') GM_setValue('google_ai_model', 'gemini-flash-latest');
  if (model === 'gemini-2.5-flash-lite') GM_setValue('google_ai_model', 'gemini-flash-lite-latest');
}

function isRecord(value: unknown): value is Record<string, unknown> {
  return typeof value === 'object' && value !== null && !Array.isArray(value);
}

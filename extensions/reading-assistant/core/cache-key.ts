/**
 * The key of a cached translation captures all that shaped it, so that a change of any of it makes
 * every later look-up miss.
 */
import { getOriginalText } from './original-text.ts';
import { sha256 } from './sha256.ts';
import { toSelector, TranslationClass } from './translation-marks.ts';

/** Units with a shorter text get their neighbouring text into their key. */
export const SHORT_TEXT_CONTEXT_THRESHOLD = 50;
const SHORT_TEXT_CONTEXT_LIMIT = 30;
const COUNTED_SIBLINGS = 3;

/** Changes with the recipe, together with the data version of the cache. */
const RECIPE = 'stable_v1';

export interface LightContext {
  /** The original text just before the unit. */
  prev: string;
  next: string;
}

export interface CacheKeyUnit {
  text: string;
  fromLang: string;
  toLang: string;
  scopeId?: string;
  context?: LightContext | null;
}

/** The service that translates, as the tables and parameter profiles describe it. */
export interface CacheKeyService {
  id: string;
  provider: { selectedModel: string | null; apiHost: string } | null;
  params: {
    system_prompt?: string;
    user_prompt?: string;
    temperature?: number | string;
    reasoning_effort?: string;
  };
}

export function buildStableCacheKey(
  { text, fromLang, toLang, scopeId = 'global', context }: CacheKeyUnit,
  { id, provider, params }: CacheKeyService,
): Promise<string> {
  const material = [
    RECIPE,
    scopeId,
    context?.prev ?? '',
    context?.next ?? '',
    text,
    id,
    provider ? provider.selectedModel : 'default',
    provider ? provider.apiHost : 'default',
    fromLang,
    toLang,
    params.system_prompt ?? '',
    params.user_prompt ?? '',
    params.temperature ?? 'default',
    params.reasoning_effort || 'default',
    GM_getValue('ao3_glossary_state_version', 0),
    JSON.stringify(readSortedReplacementRules()),
  ];
  return sha256(JSON.stringify(material));
}

function readSortedReplacementRules(): { id?: string }[] {
  const rules = GM_getValue<{ id?: string }[]>('ao3_post_replace_rules', []);
  return rules.sort((a, b) => (a.id ?? '').localeCompare(b.id ?? ''));
}

/** Names the smallest object of the site that the element belongs to. */
export function getScopeId(element: Element | null): string {
  return (
    scopeOfBlurb(element?.closest('.blurb')) ??
    scopeOfPage(element?.closest('#workskin, .admin_posts-show, .works-show, .chapters-show')) ??
    'global'
  );
}

function scopeOfBlurb(blurb: Element | null | undefined): string | undefined {
  if (!blurb) return undefined;
  const [, kind, number] = /(work|series)-(\d+)/.exec(blurb.className) ?? [];
  if (kind) return `${kind}_${number}`;
  const [scope] = /^(?:bookmark|tag_set)_\d+/.exec(blurb.id) ?? [];
  if (scope) return scope;
  const link = blurb.querySelector('h4.heading a[href^="/collections/"]');
  const name = link?.getAttribute('href')?.split('/')[2];
  return name ? `collection_${name}` : undefined;
}

function scopeOfPage(region: Element | null | undefined): string | undefined {
  if (!region) return undefined;
  const [, kind, number] = /^\/(work|series|admin_post)s?\/(\d+)/.exec(location.pathname) ?? [];
  return kind && `${kind}_${number}`;
}

/** Tells short texts apart that mean different things in different places. */
export function getLightweightCacheContext(element: Element): LightContext {
  return {
    prev: collectText(element, 'previousSibling').slice(-SHORT_TEXT_CONTEXT_LIMIT),
    next: collectText(element, 'nextSibling').slice(0, SHORT_TEXT_CONTEXT_LIMIT),
  };
}

function collectText(element: Element, direction: 'previousSibling' | 'nextSibling'): string {
  const texts: string[] = [];
  let length = 0;
  for (let node = element[direction]; node; node = node[direction]) {
    const text = isTranslationOutput(node) ? '' : getOriginalText(node).replace(/\s+/g, ' ').trim();
    if (!text) continue;
    texts.push(text);
    length += text.length + 1;
    if (texts.length === COUNTED_SIBLINGS || length > SHORT_TEXT_CONTEXT_LIMIT) break;
  }
  if (direction === 'previousSibling') texts.reverse();
  return texts.join(' ');
}

const OUTPUT_MARKS = toSelector(
  TranslationClass.translateButton,
  TranslationClass.translated,
  TranslationClass.original,
  TranslationClass.translatedTag,
  TranslationClass.originalTag,
  TranslationClass.translatedTags,
  TranslationClass.regionError,
);
function isTranslationOutput(node: Node): boolean {
  return node instanceof Element && node.matches(OUTPUT_MARKS);
}

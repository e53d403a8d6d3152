import { generalSettings } from '../core/general-settings.ts';
import { Logger } from '../core/logger.ts';
import { getOriginalText } from '../core/original-text.ts';
import { isChapterNumber } from './chapter-number.ts';
import {
  apiBaiduLangdetect,
  apiGoogleLangdetect,
  apiMicrosoftLangdetect,
  apiTencentLangdetect,
  LANG_DETECT_MAX_LENGTH,
} from './detection-services.ts';
import { DETECTOR_LANG_MAP, normalizeLanguageCode } from './language-codes.ts';
import { identifyLanguage, IDENTIFIER_NAME, UNDETERMINED } from './language-identifier.ts';
import { getTargetLanguage } from './languages.ts';

/** What is known about a page region that may be translated. */
export interface SampledRegion {
  isTags?: boolean;
  isTitle?: boolean;
}

export interface LanguageDecision {
  /** "auto" leaves it to the translation service. */
  detectedLang: string;
  /** The region is in the target language already. */
  shouldSkip: boolean;
}

export const LanguageDetectionManager = {
  /** Decides on a region's source language and, in full-page mode, whether it needs translating. */
  async processContainer(
    container: Element | null,
    region: SampledRegion,
    mode: 'unit' | 'full_page',
  ): Promise<LanguageDecision> {
    const chosen = generalSettings.sourceLanguage.read();
    const detectedLang =
      chosen === 'script_auto'
        ? await LanguageDetector.detect(this.extractText(container, region))
        : chosen;
    const shouldSkip = mode === 'full_page' && detectedLang === getTargetLanguage();
    return { detectedLang, shouldSkip };
  },

  /** The text by which a region is judged. */
  extractText(container: Element | null, { isTags, isTitle }: SampledRegion): string {
    if (!container) return '';
    const text = isTags
      ? readTags(container)
      : isTitle
        ? readTitle(container)
        : getOriginalText(container);
    return text.trim().slice(0, LANG_DETECT_MAX_LENGTH);
  },
};

function readTags(container: Element): string {
  const tags = container.querySelectorAll('a.tag');
  return Array.from(tags, (tag) => getOriginalText(tag).trim()).join(' ');
}

/** The site writes "Chapter 3" in English before a title in any language. */
function readTitle(container: Element): string {
  const copy = container.cloneNode(true) as Element;
  for (const link of copy.querySelectorAll('a')) {
    if (isChapterNumber(link.textContent)) link.remove();
  }
  return copy.textContent;
}

const CACHE_LIMIT = 2000;
/** Regions often have the same sample: repeated tags and titles. */
const LanguageDetectionCache = new Map<string, string>();

export const LanguageDetector = {
  /** Gives a language code, or "auto" when the language cannot be told. */
  async detect(text: string): Promise<string> {
    if (text.trim() === '') return 'auto';
    const known = LanguageDetectionCache.get(text);
    if (known) return known;
    const code = normalizeLanguageCode(await askDetector(text));
    if (code === '' || code === UNDETERMINED || code === 'unknown') return 'auto';
    if (LanguageDetectionCache.size > CACHE_LIMIT) LanguageDetectionCache.clear();
    LanguageDetectionCache.set(text, code);
    return code;
  },
};

/** The choices of the reader; anything else means Microsoft. */
const DETECTORS: Record<string, (text: string) => Promise<string>> = {
  [generalSettings.languageDetector.fallback]: detectLocally,
  google: apiGoogleLangdetect,
  baidu: apiBaiduLangdetect,
  tencent: apiTencentLangdetect,
};

function askDetector(text: string): Promise<string> {
  const choice = generalSettings.languageDetector.read();
  return (DETECTORS[choice] ?? apiMicrosoftLangdetect)(text);
}

async function detectLocally(text: string): Promise<string> {
  const code = DETECTOR_LANG_MAP[await identify(text)];
  if (code) return code;
  Logger.warn('Network', `${IDENTIFIER_NAME} 特征不足，触发回退`, { fallbackTo: 'microsoft' });
  return apiMicrosoftLangdetect(text);
}

async function identify(text: string): Promise<string> {
  try {
    return await identifyLanguage(text);
  } catch (error) {
    Logger.warn('System', `${IDENTIFIER_NAME} 库加载失败`, {
      message: error instanceof Error ? error.message : String(error),
    });
    return UNDETERMINED;
  }
}

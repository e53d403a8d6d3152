import { AI_PROFILES_KEY } from '../core/defaults.ts';
import { Logger } from '../core/logger.ts';
import { getSharedSystemPrompt, SHARED_USER_PROMPT } from './prompt-texts.ts';
import { CONFIG } from './services.ts';
import type { TranslationParams, TranslationProfile } from './types.ts';

const limits = CONFIG.SERVICE_CONFIG.default;

/** The parameters of a new profile, and of every field that a stored profile lacks. */
export const BASE_AI_PARAMS: Readonly<TranslationParams> = {
  system_prompt: getSharedSystemPrompt(),
  user_prompt: SHARED_USER_PROMPT,
  temperature: 0,
  chunk_size: limits.CHUNK_SIZE,
  para_limit: limits.PARAGRAPH_LIMIT,
  request_rate: limits.REQUEST_RATE,
  request_capacity: limits.REQUEST_CAPACITY,
  lazy_load_margin: limits.LAZY_LOAD_ROOT_MARGIN,
  validation_thresholds: [
    limits.VALIDATION.absolute_loss,
    limits.VALIDATION.proportional_loss,
    limits.VALIDATION.proportional_trigger_count,
    limits.VALIDATION.catastrophic_loss,
  ].join(', '),
  reasoning_effort: 'default',
};

const DEFAULT_PROFILE_ID = 'profile_default';

/** Those of a new user. */
export const SEEDED_PROFILES: TranslationProfile[] = [
  {
    id: DEFAULT_PROFILE_ID,
    name: '默认',
    isProtected: true,
    services: [],
    params: BASE_AI_PARAMS,
  },
  {
    id: 'profile_traditional_init',
    name: '谷歌、微软',
    isProtected: true,
    isTraditional: true,
    services: ['google_translate', 'bing_translator'],
    params: {
      ...BASE_AI_PARAMS,
      chunk_size: 3000,
      para_limit: 15,
      request_rate: 5,
      request_capacity: 20,
      lazy_load_margin: '1200px 0px 10000px 0px',
    },
  },
  {
    id: 'profile_deepseek_init',
    name: 'DeepSeek',
    isProtected: false,
    services: ['deepseek_ai'],
    params: { ...BASE_AI_PARAMS, request_rate: 5, request_capacity: 20 },
  },
];

/**
 * The stored parameter profiles, in the order in which the settings panel lists them. Nothing is
 * kept in memory, so a change that another page made holds from the next call on.
 */
export const ProfileManager = {
  /** Gives a new user the first profiles. */
  init(): void {
    const stored = GM_getValue(AI_PROFILES_KEY);
    if (Array.isArray(stored) && stored.length > 0) return;
    saveAll(SEEDED_PROFILES);
    Logger.info('Config', '翻译参数配置已初始化');
  },

  getAllProfiles(): TranslationProfile[] {
    return GM_getValue<TranslationProfile[]>(AI_PROFILES_KEY, []);
  },

  getProfile(id: string): TranslationProfile | null {
    return this.getAllProfiles().find((profile) => profile.id === id) ?? null;
  },

  /** Replaces the stored profile of the same id; false when there is none. */
  saveProfile(profile: TranslationProfile): boolean {
    const profiles = this.getAllProfiles();
    const index = profiles.findIndex(({ id }) => id === profile.id);
    if (index < 0) return false;
    saveAll(profiles.with(index, profile));
    return true;
  },

  /** Adds a profile with the default parameters and returns its id. */
  createProfile(name: string): string {
    const id = `profile_${Date.now()}_${Math.floor(Math.random() * 1000)}`;
    const profile = { id, name, isProtected: false, services: [], params: BASE_AI_PARAMS };
    saveAll([...this.getAllProfiles(), profile]);
    return id;
  },

  /** Services of the deleted profile use the default one; false for a protected profile. */
  deleteProfile(id: string): boolean {
    const profiles = this.getAllProfiles();
    if (profiles.some((profile) => profile.id === id && profile.isProtected)) return false;
    saveAll(profiles.filter((profile) => profile.id !== id));
    return true;
  },

  /** Makes exactly these services use the profile. */
  updateServiceAssociation(profileId: string, services: string[]): void {
    const profiles = this.getAllProfiles();
    if (!profiles.some(({ id }) => id === profileId)) return;
    const withoutThem = (profile: TranslationProfile): TranslationProfile => ({
      ...profile,
      services: profile.services?.filter((service) => !services.includes(service)) ?? [],
    });
    saveAll(
      profiles.map((profile) =>
        profile.id === profileId ? { ...profile, services } : withoutThem(profile),
      ),
    );
  },

  /** The parameters in force for a service. */
  getParamsByEngine(service: string): TranslationParams {
    const profiles = this.getAllProfiles();
    const profile =
      profiles.find(({ services }) => services?.includes(service)) ??
      profiles.find(({ id }) => id === DEFAULT_PROFILE_ID);
    return completeParams(profile?.params);
  },
};

function saveAll(profiles: TranslationProfile[]): void {
  GM_setValue(AI_PROFILES_KEY, profiles);
}

const NUMERIC_FIELDS = [
  'temperature',
  'chunk_size',
  'para_limit',
  'request_rate',
  'request_capacity',
] as const;

/** Older stores and imported backups may lack fields or hold numbers as text. */
function completeParams(stored: Partial<TranslationParams> = {}): TranslationParams {
  const params = { ...BASE_AI_PARAMS, ...stored };
  for (const field of NUMERIC_FIELDS) {
    const value = Number.parseFloat(String(params[field]));
    params[field] = Number.isNaN(value) ? BASE_AI_PARAMS[field] : value;
  }
  return params;
}

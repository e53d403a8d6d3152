import { AI_PROFILES_KEY } from '../core/defaults.ts';
import { Logger } from '../core/logger.ts';
import { ProfileStore } from '../core/profile-store.ts';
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

/** The parameter profiles, in the order in which the settings panel lists them. */
class ParameterProfiles extends ProfileStore<TranslationProfile> {
  override init(): boolean {
    const isNew = super.init();
    if (isNew) Logger.info('Config', '翻译参数配置已初始化');
    return isNew;
  }

  /** Makes exactly these services use the profile. */
  updateServiceAssociation(profileId: string, services: string[]): void {
    if (!this.getProfile(profileId)) return;
    const withoutThem = (profile: TranslationProfile): TranslationProfile => ({
      ...profile,
      services: profile.services?.filter((service) => !services.includes(service)) ?? [],
    });
    this.saveAll(
      this.getAllProfiles().map((profile) =>
        profile.id === profileId ? { ...profile, services } : withoutThem(profile),
      ),
    );
  }

  /** The parameters in force for a service. */
  getParamsByEngine(service: string): TranslationParams {
    const profiles = this.getAllProfiles();
    const profile =
      profiles.find(({ services }) => services?.includes(service)) ??
      profiles.find(({ id }) => id === DEFAULT_PROFILE_ID);
    return completeParams(profile?.params);
  }
}

export const ProfileManager = new ParameterProfiles({
  listKey: AI_PROFILES_KEY,
  selectedIdKey: 'ao3_ai_settings_last_profile',
  nounForNames: '配置',
  create: (name) => ({
    id: `profile_${Date.now()}_${Math.floor(Math.random() * 1000)}`,
    name,
    isProtected: false,
    services: [],
    params: BASE_AI_PARAMS,
  }),
  createFirst: () => SEEDED_PROFILES,
  isPermanent: ({ isProtected }) => isProtected,
});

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

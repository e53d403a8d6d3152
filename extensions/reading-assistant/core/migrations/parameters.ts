import {
  MASTER_PROFILE_ID,
  NEW_THRESHOLDS,
  rewritePrompts,
  updateProfiles,
  type Rewording,
} from './profiles.ts';

/** Followed by a parameter's name: its value from the time before there were profiles. */
export const LOOSE_PREFIX_KEY = 'custom_ai_';

const LOOSE_PARAMETERS = [
  'system_prompt',
  'user_prompt',
  'temperature',
  'chunk_size',
  'para_limit',
  'request_rate',
  'request_capacity',
  'lazy_load_margin',
  'validation_thresholds',
];

/** Placeholders had the form "ph_123456". Words such as "RELATIONSHIP_TAG" are none. */
const PLACEHOLDER_WORDING: Rewording[] = [
  [/(?<![\p{L}\p{N}])ph_/gu, 'ytr_'],
  [/(?<![\p{L}\p{N}])Ph_/gu, 'Ytr_'],
  [/(?<![\p{L}\p{N}])P_/gu, 'YTR_'],
  [/six digits/gi, 'five digits'],
  [/6 digits/gi, '5 digits'],
  [/123456/g, '12345'],
];

export function upgradeParameters(): void {
  updateProfiles((profiles) => {
    const master = profiles.find(({ id }) => id === MASTER_PROFILE_ID);
    if (master) collectLooseParameters((master.params ??= {}));
  });
  // Apart, so that the collected parameters are stored even if a malformed profile stops this.
  updateProfiles((profiles) => {
    for (const { params } of profiles) {
      if (params) rewritePrompts(params, ['system_prompt', 'user_prompt'], PLACEHOLDER_WORDING);
    }
  });
}

function collectLooseParameters(params: Record<string, unknown>): void {
  for (const name of LOOSE_PARAMETERS) {
    const legacyKey = LOOSE_PREFIX_KEY + name;
    const value = GM_getValue(legacyKey) ?? null;
    // The next version's task leaves this value behind: it is nobody's choice.
    if (value === null || (name === 'validation_thresholds' && value === NEW_THRESHOLDS)) continue;
    params[name] = value;
    GM_deleteValue(legacyKey);
  }
}

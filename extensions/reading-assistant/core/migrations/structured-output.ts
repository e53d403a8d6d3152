/*
 * Prepares the stored profiles for prompts that ask for JSON, and adds a profile for machine
 * translation if there is none. Everything happens within one updateProfiles call, so the list is
 * stored once or, if a step throws, not at all.
 */
import {
  MASTER_PROFILE_ID,
  rewritePrompts,
  updateProfiles,
  type Rewording,
  type StoredProfile,
} from './profiles.ts';

export function upgradeToStructuredOutput(baseParams: object): void {
  updateProfiles((profiles) => {
    for (const { params } of profiles) {
      if (!params) continue;
      params.system_prompt = addSystemDirectives(params.system_prompt);
      rewritePrompts(params, ['user_prompt'], JSON_LIST_WORDING);
    }
    addMachineTranslationProfile(profiles, baseParams);
  });
}

const JSON_LIST_WORDING: Rewording[] = [
  [
    /Translate the following numbered list to \{toLangName\} \(output translation only\):/gi,
    'Translate the following JSON array to {toLangName} (output JSON only):',
  ],
];

function addSystemDirectives(prompt: unknown): unknown {
  if (typeof prompt !== 'string' || prompt.includes('{systemDirectives}')) return prompt;
  // Keeps what stands before the heading and drops the rest: "Be brief. ### CRITICAL OUTPUT
  // INSTRUCTIONS: ..." becomes "Be brief.", a blank line and the placeholder. Without the heading
  // the whole prompt is kept.
  const [ownPart = ''] = prompt.split('### CRITICAL OUTPUT INSTRUCTIONS:');
  return `${ownPart.trim()}\n\n{systemDirectives}`;
}

function addMachineTranslationProfile(profiles: StoredProfile[], baseParams: object): void {
  const id = 'profile_traditional_init';
  if (profiles.some((profile) => profile.isTraditional || profile.id === id)) return;
  const profile = {
    id,
    name: '谷歌、微软',
    isProtected: true,
    isTraditional: true,
    services: ['google_translate', 'bing_translator'],
    params: {
      ...baseParams,
      chunk_size: 3000,
      para_limit: 15,
      request_rate: 5,
      request_capacity: 20,
      lazy_load_margin: '1200px 0px 10000px 0px',
    },
  };
  // Goes right behind the master profile. Without one, findIndex gives -1 and the new profile
  // comes first.
  profiles.splice(profiles.findIndex((other) => other.id === MASTER_PROFILE_ID) + 1, 0, profile);
}

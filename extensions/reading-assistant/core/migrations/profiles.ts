/*
 * Gives the migrations a common way to change the stored parameter profiles: updateProfiles reads
 * and stores the list, and rewritePrompts replaces old wordings inside it.
 */
import { AI_PROFILES_KEY } from '../defaults.ts';

export interface StoredProfile {
  id: string;
  isTraditional?: boolean;
  params?: Record<string, unknown>;
}

export const MASTER_PROFILE_ID = 'profile_default';
export const NEW_THRESHOLDS = '6, 0.5, 6, 3';

/** What an old wording becomes. */
export type Rewording = [old: RegExp, current: string | ((match: string, group: string) => string)];

/** Lets `update` change the parameter profiles, and stores them if it did. */
export function updateProfiles(update: (profiles: StoredProfile[]) => void): void {
  const profiles = GM_getValue(AI_PROFILES_KEY);
  if (!Array.isArray(profiles)) return;
  // The update changes the profiles in place, so the comparison needs a copy from before. If the
  // update throws, nothing is stored.
  const before = JSON.stringify(profiles);
  update(profiles);
  if (JSON.stringify(profiles) !== before) GM_setValue(AI_PROFILES_KEY, profiles);
}

export function rewritePrompts(
  params: Record<string, unknown>,
  fields: string[],
  wording: Rewording[],
): void {
  for (const field of fields) {
    for (const [old, current] of wording) {
      // Read again for each rewording, so that later ones work on the result of earlier ones.
      const prompt = params[field];
      if (typeof prompt !== 'string') continue;
      params[field] =
        typeof current === 'string'
          ? prompt.replace(old, () => current)
          : prompt.replace(old, current);
    }
  }
}

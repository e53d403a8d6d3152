/*
 * Replaces the old yes-or-no indent of formatting profiles by a named mode and gives those
 * profiles a list of regions.
 */
import { FORMATTING_PROFILES_KEY } from '../defaults.ts';

const NEW_INDENTS: Record<string, string> = { true: 'force_indent', false: 'force_zero' };

export function limitIndentRegions(): void {
  const profiles = GM_getValue(FORMATTING_PROFILES_KEY);
  if (!Array.isArray(profiles)) return;
  // A boolean becomes the property name "true" or "false". Profiles without params or with a new
  // mode do not match.
  const oldOnes = profiles.filter(({ params }) => Object.hasOwn(NEW_INDENTS, params?.indent));
  if (oldOnes.length === 0) return;
  for (const { params } of oldOnes) {
    params.indent = NEW_INDENTS[params.indent];
    params.indentElements = ['work_text', 'summary', 'notes', 'comments', 'other'];
  }
  GM_setValue(FORMATTING_PROFILES_KEY, profiles);
}

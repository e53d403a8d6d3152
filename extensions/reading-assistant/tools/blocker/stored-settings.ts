/*
 * Keeps the blocker's settings, one stored row per field. The table of defaults drives the rest: a
 * field's name gives its storage key, its default picks the guard for what is read, and an empty
 * default marks a field that holds a rule. Reads go through the rows, while saves compare with the
 * default and write to the script storage themselves.
 */
import { Setting } from '../../core/setting.ts';
import { flag, textOrNumber } from '../../core/value-guards.ts';

const DEFAULTS = {
  enabled: true,
  show_reasons: true,
  current_view: 'tags',
  current_sub_view: 'black',
  adv_scope_rel: '1',
  adv_scope_char: '5',
  tags_black: '',
  tags_white: '',
  content_author: '',
  content_title: '',
  content_summary: '',
  content_id: '',
  stats_min_words: '',
  stats_max_words: '',
  stats_min_chapters: '',
  stats_max_chapters: '',
  stats_update: '',
  stats_crossover: '',
  adv_pairing: '',
  adv_char: '',
  adv_lang: '',
};

export type BlockerField = keyof typeof DEFAULTS;

const rows = Object.fromEntries(
  Object.entries(DEFAULTS).map(([field, fallback]): [string, Setting] => {
    // A default of `true` makes a switch. One that starts as `false` would be guarded as text.
    const accept = fallback === true ? flag : textOrNumber;
    return [field, new Setting<unknown>(`ao3_blocker_${field}`, fallback, accept)];
  }),
) as Record<BlockerField, Setting>;

export const blockerRows = Object.values(rows);

/** The others say how to block and what the settings show. */
const ruleRows = blockerRows.filter(({ fallback }) => fallback === '');

export function readSwitch(field: 'enabled' | 'show_reasons'): boolean {
  return rows[field].read() === true;
}

export function readText(field: BlockerField): string {
  return String(rows[field].read());
}

/** Most readers have none: their pages needn't be judged. */
export function hasRules(): boolean {
  return ruleRows.some((row) => row.read() !== '');
}

/** Only what differs from its default is stored. */
export function saveField(field: BlockerField, value: string | boolean): void {
  const { key, fallback } = rows[field];
  // '5' saved as adv_scope_char deletes ao3_blocker_adv_scope_char, while '3' is written there.
  if (value === fallback) GM_deleteValue(key);
  else GM_setValue(key, value);
}

import { DEFAULT_CONFIG } from '../../core/defaults.ts';

export type BlockerField = keyof typeof DEFAULT_CONFIG.BLOCKER;

/** By stored key. */
export const BLOCKER_DEFAULTS = new Map<string, unknown>(
  Object.entries(DEFAULT_CONFIG.BLOCKER).map(([field, value]) => [toKey(field), value]),
);

export const BLOCKER_KEYS = [...BLOCKER_DEFAULTS.keys()];

const fields = Object.keys(DEFAULT_CONFIG.BLOCKER) as BlockerField[];
/** The others say how to block and what the settings show. */
const ruleFields = fields.filter((field) => DEFAULT_CONFIG.BLOCKER[field] === '');

export function readSwitch(field: 'enabled' | 'show_reasons'): boolean {
  return Boolean(readSetting(field));
}

/** Empty for a value that is neither a text nor a number, as only a damaged one is. */
export function readText(field: BlockerField): string {
  const value = readSetting(field);
  return typeof value === 'string' || typeof value === 'number' ? `${value}` : '';
}

/** Most readers have none: their pages needn't be judged. */
export function hasRules(): boolean {
  return ruleFields.some((field) => readText(field) !== '');
}

/** Only what differs from its default is stored. */
export function saveSetting(field: BlockerField, value: string | boolean): void {
  const key = toKey(field);
  if (value === BLOCKER_DEFAULTS.get(key)) GM_deleteValue(key);
  else GM_setValue(key, value);
}

function readSetting(field: BlockerField): unknown {
  const key = toKey(field);
  return GM_getValue(key, BLOCKER_DEFAULTS.get(key));
}

function toKey(field: string): string {
  return `ao3_blocker_${field}`;
}

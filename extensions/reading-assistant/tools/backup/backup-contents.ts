/** Which parts of the settings a backup file holds, also one of an earlier version. */
import { DATA_CATEGORIES } from '../../core/defaults.ts';
import { getMembers, isRecord } from '../../core/value-guards.ts';
import type { BackupCategory } from './backup-file.ts';

type Sections = Record<string, unknown>;

/**
 * One member with content is enough. Members of other names do not count.
 */
const GLOSSARY_MEMBERS = [
  'customGlossaries',
  'importedGlossaries',
  'metadata',
  'onlineMetadata',
  'local',
  'forbidden',
];
const RULE_MEMBERS = ['postReplaceRules', 'postReplaceString', 'postReplace'];

/** For the categories that are there as soon as they hold anything, there is none. */
const specialCategories: Partial<Record<BackupCategory, (data: Sections) => boolean>> = {
  uiState({ uiState }) {
    const { fabPosition, panelPosition } = getMembers(uiState);
    // An empty position object counts too, as it is truthy.
    return Boolean(fabPosition || panelPosition);
  },
  customServices: ({ customServices }) =>
    Array.isArray(customServices) && customServices.length > 0,
  glossaries: ({ glossaries }) => hasContentIn(glossaries, GLOSSARY_MEMBERS),
  // The rules may also lie in the glossaries section: { glossaries: { postReplaceString: 'a:b' } }
  // gives postReplace and not glossaries.
  postReplace: ({ postReplace, glossaries }) =>
    hasContentIn(postReplace, RULE_MEMBERS) || hasContentIn(glossaries, RULE_MEMBERS),
  exportTemplates({ exportTemplates }) {
    const { templates } = getMembers(exportTemplates);
    return isRecord(templates) && hasContent(templates);
  },
  cacheSettings({ cacheSettings }) {
    const section = getMembers(cacheSettings);
    // A clean-up that is switched on does not count by itself, since an export writes that even
    // when nothing is stored.
    return section.autoCleanupEnabled === false || 'maxItems' in section || 'maxDays' in section;
  },
};

export function findCategories(data: unknown): BackupCategory[] {
  const sections = getMembers(data);
  // A false from a special check stands; the general check serves just the categories that have
  // none. The result keeps the order of DATA_CATEGORIES.
  return DATA_CATEGORIES.map(({ id }) => id).filter(
    (id) => specialCategories[id]?.(sections) ?? hasContent(sections[id]),
  );
}

function hasContentIn(section: unknown, members: string[]): boolean {
  const values = getMembers(section);
  return members.some((member) => hasContent(values[member]));
}

/**
 * Blank text, numbers and booleans count as nothing; lists and objects count by their number of
 * keys.
 */
function hasContent(value: unknown): boolean {
  if (typeof value === 'string') return value.trim() !== '';
  return typeof value === 'object' && value !== null && Object.keys(value).length > 0;
}

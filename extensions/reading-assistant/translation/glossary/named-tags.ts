import type { PlannedRule } from './execution-plan.ts';

/**
 * Gives the rule that keeps tags which the text itself names, as in "write <em> for stress". Services
 * may take them out of their entities, and in a unit that has such tags too nobody could tell them
 * apart. Speech in brackets, "<I am here>", is no tag.
 */
export function getNamedTagRules(unit: Element): PlannedRule[] {
  if (!unit.textContent.includes('<') || unit.childElementCount === 0) return [];
  const names = Array.from(unit.querySelectorAll('*'), ({ localName }) => localName);
  const regex = new RegExp(`</?(?:${names.join('|')})(?:\\s[^<>]*=[^<>]*)?\\s*/?>`, 'gi');
  const rule = {
    type: 'forbidden',
    matchStrategy: 'regex',
    regex,
    replacement: '',
    originalTerm: regex.source,
    sortLength: regex.source.length,
    isSensitive: false,
    glossaryIndex: -1,
    source: '',
  } as const;
  return [{ rule, step: -1 }];
}

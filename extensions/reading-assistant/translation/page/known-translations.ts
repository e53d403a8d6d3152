import { findCachedTranslations } from '../cached-translations.ts';
import { isWordless } from '../separators.ts';
import { getLanguage } from './batch-builder.ts';

/** Gives the translations that need no service: cached ones, and none for units without words. */
export async function findKnownTranslations(units: Element[]): Promise<Map<Element, string>> {
  const known = new Map<Element, string>();
  for (const unit of units.filter(isWordless)) known.set(unit, '');
  const texts = units.filter((unit) => !known.has(unit));
  for (const [language, group] of Map.groupBy(texts, getLanguage)) {
    const found = await findCachedTranslations(group, language);
    for (const [unit, translation] of found) known.set(unit, translation);
  }
  return known;
}

import type { DynamicThemeFixRecord } from '../../shared/site-fixes/records.ts';
import { isURLInList } from '../../shared/url-patterns.ts';

/**
 * Gives the fix for a page: the common block, which must come first, joined with the most specific
 * block that matches the address.
 */
export function selectRelevantFix(
  documentURL: string,
  fixes: DynamicThemeFixRecord[] | null,
): DynamicThemeFixRecord | null {
  const [common, ...siteFixes] = fixes ?? [];
  if (common?.url[0] !== '*') return null;
  const siteFix = findRelevantFix(documentURL, siteFixes);
  return siteFix ? combineFixes([common, siteFix]) : common;
}

/** The longest first pattern wins, whichever pattern matched; of equal ones the earlier block. */
function findRelevantFix(
  documentURL: string,
  fixes: DynamicThemeFixRecord[],
): DynamicThemeFixRecord | null {
  const getSpecificity = ({ url }: DynamicThemeFixRecord): number => url[0]?.length ?? 0;
  return fixes
    .filter(({ url }) => isURLInList(documentURL, url))
    .reduce<DynamicThemeFixRecord | null>(
      (best, fix) => (best && getSpecificity(best) >= getSpecificity(fix) ? best : fix),
      null,
    );
}

function combineFixes(fixes: DynamicThemeFixRecord[]): DynamicThemeFixRecord {
  type ListField = 'invert' | 'ignoreInlineStyle' | 'ignoreImageAnalysis' | 'ignoreCSSUrl';
  const join = (field: ListField): string[] => fixes.flatMap((fix) => fix[field] ?? []);
  return {
    url: [],
    invert: join('invert'),
    css: fixes
      .map(({ css }) => css)
      .filter(Boolean)
      .join('\n'),
    ignoreInlineStyle: join('ignoreInlineStyle'),
    ignoreImageAnalysis: join('ignoreImageAnalysis'),
    ignoreCSSUrl: join('ignoreCSSUrl'),
    disableStyleSheetsProxy: fixes.some((fix) => fix.disableStyleSheetsProxy),
    disableCustomElementRegistryProxy: fixes.some((fix) => fix.disableCustomElementRegistryProxy),
  };
}

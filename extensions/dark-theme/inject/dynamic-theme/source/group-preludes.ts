import {
  isContainerRule,
  isImportRule,
  isLayerRule,
  isMediaRule,
  isScopeRule,
  isStyleRule,
} from '../../dom/css-rules.ts';

/**
 * Gives what stands before the braces of a rule that has others in it, or in whose place an import stands.
 * A `@supports` rule is read only where its condition holds, so it needs no copy.
 */
export function getPreludes(rule: CSSRule): string[] {
  if (isStyleRule(rule)) return [rule.selectorText];
  if (isMediaRule(rule)) return [`@media ${rule.media.mediaText}`];
  if (isLayerRule(rule)) return [`@layer ${rule.name}`];
  if (isContainerRule(rule)) return [`@container ${rule.conditionText}`];
  if (isScopeRule(rule)) return [getScopePrelude(rule)];
  if (!isImportRule(rule)) return [];
  const preludes: string[] = [];
  if (rule.layerName !== null) preludes.push(`@layer ${rule.layerName}`);
  if (rule.media.mediaText) preludes.push(`@media ${rule.media.mediaText}`);
  return preludes;
}

function getScopePrelude({ start, end }: CSSScopeRule): string {
  return `@scope${start ? ` (${start})` : ''}${end ? ` to (${end})` : ''}`;
}

import { ADOPTED_OVERRIDE_SELECTOR, OWN_CLASS } from '../marks.ts';

/** Whether a sheet belongs to a style element of ours. */
export function isOwnSheet({ ownerNode }: StyleSheet): boolean {
  return ownerNode instanceof Element && ownerNode.classList.contains(OWN_CLASS);
}

/** Whether an adopted sheet is an override, be it of an earlier copy of this script. */
export function isAdoptedOverride({ cssRules }: CSSStyleSheet): boolean {
  const firstRule = cssRules[0] as Partial<CSSStyleRule> | undefined;
  return Boolean(firstRule?.selectorText?.startsWith(ADOPTED_OVERRIDE_SELECTOR));
}

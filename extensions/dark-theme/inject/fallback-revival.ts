import { StyleClass } from './dynamic-theme/marks.ts';
import { fallbackCSS } from './fallback-style.ts';

/**
 * A page's security policy can block styles that were made in the page's world, as the fallback
 * style is, but not those whose text the content script sets. The text is our own: what stands in an
 * element of that class can come from anyone.
 */
export function reviveFallbackStyle(): void {
  const style = document.querySelector<HTMLStyleElement>(`style.${StyleClass.fallback}`);
  if (style && !style.sheet) style.textContent = fallbackCSS;
}

/*
 * Recolours the page's theme-color meta element as if it were a background, at once if there is
 * one, or else as soon as the head gets one. The first colour found is remembered, so a later
 * theme starts from the page's own colour instead of one already themed, and the same value is
 * what gets restored.
 */
import { modifyBackgroundColor } from '../../shared/colors/modify.ts';
import { parseColorWithCache } from '../../shared/colors/parse.ts';
import type { ThemeRecord } from '../../shared/settings.ts';

const META_SELECTOR = 'meta[name="theme-color"]';

/** The page's own colour, as it was before the first change. */
let originalColor: string | null = null;
let lateMetaObserver: MutationObserver | null = null;

/** Themes the colour in which the browser paints its bars around the page. */
export function changeMetaThemeColorWhenAvailable(theme: ThemeRecord): void {
  // An observer still waiting from an earlier call would otherwise apply its outdated theme.
  lateMetaObserver?.disconnect();
  const meta = findMeta();
  if (meta) {
    changeMetaThemeColor(meta, theme);
    return;
  }
  const observer = new MutationObserver(() => {
    const lateMeta = findMeta();
    if (!lateMeta) return;
    observer.disconnect();
    changeMetaThemeColor(lateMeta, theme);
  });
  observer.observe(document.head, { childList: true });
  lateMetaObserver = observer;
}

function changeMetaThemeColor(meta: HTMLMetaElement, theme: ThemeRecord): void {
  originalColor ??= meta.content;
  const color = parseColorWithCache(originalColor);
  // A colour that can't be parsed stays as the page wrote it.
  if (color) meta.content = modifyBackgroundColor(color, theme, false);
}

export function restoreMetaThemeColor(): void {
  lateMetaObserver?.disconnect();
  const meta = findMeta();
  if (meta && originalColor) meta.content = originalColor;
}

function findMeta(): HTMLMetaElement | null {
  return document.querySelector<HTMLMetaElement>(META_SELECTOR);
}

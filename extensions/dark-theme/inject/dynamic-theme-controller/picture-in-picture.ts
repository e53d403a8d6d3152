/*
 * Copies the page's font-declaring sheets into each picture-in-picture window that opens while
 * listening is on. One abort controller is shared by everything: aborting it ends the wait for new
 * windows and takes the style out of those that have it. In between, an observer in each window
 * puts the style back when it has been removed.
 */
import { limitRounds } from '../dom/limited-rounds.ts';
import { replaceCSSRelativeURLsWithAbsolute } from '../dynamic-theme/resources/css-urls.ts';
import { OWN_CLASS, StyleClass } from '../dynamic-theme/marks.ts';
import { isPageLocked } from './instance-lock.ts';

let listening: AbortController | null = null;

/** Gives the windows that the page opens for its video or call controls the fonts of the page. */
export function setupDocumentPiPFontFix(): void {
  const { documentPictureInPicture } = window as Partial<Window>;
  // A second call while listening changes nothing, so no window gets the fonts twice.
  if (listening || !documentPictureInPicture) return;
  listening = new AbortController();
  const { signal } = listening;
  documentPictureInPicture.addEventListener(
    'enter',
    () => {
      const pictureDocument = documentPictureInPicture.window?.document;
      if (pictureDocument) copyFonts(pictureDocument, signal);
    },
    { signal },
  );
}

export function stopDocumentPiPFontFix(): void {
  listening?.abort();
  listening = null;
}

function copyFonts(target: Document, signal: AbortSignal): void {
  const fontCSS = collectFontCSS();
  if (!fontCSS || isPageLocked(target)) return;

  const style = target.createElement('style');
  style.classList.add(OWN_CLASS, StyleClass.fontFix);
  style.textContent = fontCSS;
  const keepStyle = limitRounds(() => {
    // A lock that turns up later ends the copying for all windows, not just for this one, because
    // they share the signal.
    if (isPageLocked(target)) stopDocumentPiPFontFix();
    else if (!style.isConnected) (target.head ?? target.documentElement).append(style);
  });
  keepStyle();

  const observer = new MutationObserver(keepStyle);
  observer.observe(target, { childList: true, subtree: true });
  target.defaultView?.addEventListener('unload', () => observer.disconnect());
  signal.addEventListener(
    'abort',
    () => {
      // If the observer went on, it would see the removal below as one more change and could put
      // the style back.
      observer.disconnect();
      keepStyle.cancel();
      style.remove();
    },
    { once: true },
  );
}

/** A sheet that declares fonts is taken whole: its other rules may say where they are used. */
function collectFontCSS(): string {
  return Array.from(document.styleSheets, readFontCSS).join('\n').trim();
}

function readFontCSS(sheet: CSSStyleSheet): string {
  const rules = readRules(sheet);
  if (!rules.some((rule) => rule instanceof CSSFontFaceRule)) return '';
  const css = rules.map(({ cssText }) => cssText).join('\n');
  // Relative addresses would lose their base in the other document. An inline sheet has no `href`,
  // so the page's base address serves instead.
  return replaceCSSRelativeURLsWithAbsolute(css, sheet.href ?? document.baseURI);
}

function readRules(sheet: CSSStyleSheet): CSSRule[] {
  try {
    return Array.from(sheet.cssRules);
  } catch {
    // Other origins keep their rules to themselves.
    return [];
  }
}

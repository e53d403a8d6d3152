// Runs in the page's own world before the content script: a plain dark style covers the page until
// the theme arrives.
import { OWN_CLASS, StyleClass } from './dynamic-theme/marks.ts';
import { fallbackCSS } from './fallback-style.ts';
import { wasEnabledForHost } from './host-memory.ts';

if (isFallbackNeeded()) drawFallbackStyle();

function isFallbackNeeded(): boolean {
  return (
    document.documentElement instanceof HTMLHtmlElement &&
    matchMedia('(prefers-color-scheme: dark)').matches &&
    wasEnabledForHost() !== false &&
    !document.querySelector(`.${OWN_CLASS}`)
  );
}

function drawFallbackStyle(): void {
  const style = document.createElement('style');
  style.classList.add(OWN_CLASS, StyleClass.fallback);
  style.media = 'screen';
  style.textContent = fallbackCSS;
  if (document.head) {
    document.head.append(style);
    return;
  }

  const root = document.documentElement;
  root.append(style);
  const observer = new MutationObserver(() => {
    if (!document.head) return;
    observer.disconnect();
    if (style.isConnected) document.head.append(style);
  });
  observer.observe(root, { childList: true });
}

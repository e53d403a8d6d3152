import type { FilterThemeMessageData } from '../shared/messages.ts';
import { observeHeadReplacement } from './dom/head-replacement.ts';
import { createNodeAsap } from './dom/node-asap.ts';
import { removeNode } from './dom/nodes.ts';
import { mayPageShowGeneratedImages } from './dynamic-theme/images/image-policy.ts';
import { MODE_ATTRIBUTE, OWN_CLASS } from './dynamic-theme/marks.ts';
import { replaceSVGFilters } from './svg-filters.ts';

const STYLE_ID = 'noctilumen-style';

type StyleType = 'filter' | 'static';
type StyleData = Pick<FilterThemeMessageData, 'css' | 'theme'>;

/** Aborts when the style is to leave the page, or to make room for another. */
let presence = new AbortController();

/** Puts a finished style sheet into the page, as soon as there is a head for it. */
export function createOrUpdateStyle({ css, theme }: StyleData, type: StyleType): void {
  // In other XML documents the browser would show the text of the style instead of the page.
  if (!(document.documentElement instanceof HTMLHtmlElement)) return;
  presence.abort();
  presence = new AbortController();
  const { signal } = presence;
  placeStyle(css, type, signal);

  const observer = new MutationObserver(() => {
    observeHeadReplacement(observer);
    if (document.head && !findStyle()) placeStyle(css, type, signal);
  });
  observeHeadReplacement(observer);
  signal.addEventListener('abort', () => observer.disconnect(), { once: true });

  const plainCSS = replaceSVGFilters(css, theme);
  if (plainCSS === css) return;
  // To the page's policy they are images. One that it blocks leaves black text on a black page.
  void mayPageShowGeneratedImages().then((mayShow) => {
    if (!mayShow && !signal.aborted) createOrUpdateStyle({ css: plainCSS, theme }, type);
  });
}

function placeStyle(css: string, type: StyleType, signal: AbortSignal): void {
  createNodeAsap(
    {
      selectNode: findStyle,
      createNode(head) {
        document.documentElement.setAttribute(MODE_ATTRIBUTE, type);
        head.append(createStyle(css));
      },
      updateNode(existing) {
        if (removeIndentation(css) !== removeIndentation(existing.textContent)) {
          existing.textContent = css;
        }
      },
      selectTarget: () => document.head,
      createTarget() {
        const head = document.createElement('head');
        document.documentElement.prepend(head);
        return head;
      },
    },
    signal,
  );
}

function createStyle(css: string): HTMLStyleElement {
  const style = document.createElement('style');
  style.id = STYLE_ID;
  style.classList.add(OWN_CLASS);
  style.type = 'text/css';
  style.textContent = css;
  return style;
}

export function removeStyle(): void {
  presence.abort();
  removeNode(findStyle());
  document.documentElement.removeAttribute(MODE_ATTRIBUTE);
}

function findStyle(): HTMLElement | null {
  return document.getElementById(STYLE_ID);
}

function removeIndentation(css: string): string {
  return css.replace(/^\s+/gm, '');
}

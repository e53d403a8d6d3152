import type { FilterThemeMessageData } from '../shared/messages.ts';
import { createNodeAsap } from './dom/node-asap.ts';
import { watchForNodePosition } from './dom/node-position.ts';
import { removeNode } from './dom/nodes.ts';
import { MODE_ATTRIBUTE, OWN_CLASS } from './dynamic-theme/marks.ts';
import { loadSVGFilters, replaceSVGFilters } from './svg-filters.ts';

const STYLE_ID = 'noctilumen-style';

type StyleType = 'filter' | 'static';
type StyleData = Pick<FilterThemeMessageData, 'css' | 'theme'>;

/** Aborts when the style is to leave the page, or to make room for another. */
let presence = new AbortController();

/** Puts a finished style sheet into the page, as soon as there is a head for it, and keeps it there. */
export function createOrUpdateStyle(data: StyleData, type: StyleType): void {
  // In other XML documents the browser would show the text of the style instead of the page.
  if (!(document.documentElement instanceof HTMLHtmlElement)) return;
  presence.abort();
  presence = new AbortController();
  const { signal } = presence;
  const css = type === 'static' ? raiseGeneratedRules(data) : data.css;
  const plainCSS = replaceSVGFilters(css, data.theme);
  const markPage = (): void => document.documentElement.setAttribute(MODE_ATTRIBUTE, type);

  placeStyle(plainCSS, signal, (style) => {
    markPage();
    const watcher = watchForNodePosition(style, 'head', markPage);
    signal.addEventListener('abort', () => watcher.stop(), { once: true });
    if (plainCSS === css) return;
    // The browser shows a page without its SVG filter while it loads that.
    void loadSVGFilters(data.theme, signal).then((areLoaded) => {
      if (areLoaded) style.textContent = css;
    });
  });
}

/**
 * Many sites mark the colours of their helper classes as important. In a layer, the important rules of
 * a generated sheet win over them; those of a user's own sheet need not be important, and would lose.
 */
function raiseGeneratedRules({ css, theme }: StyleData): string {
  return theme.stylesheet.trim() ? css : `@layer {\n${css}\n}`;
}

function placeStyle(
  css: string,
  signal: AbortSignal,
  onPlaced: (style: HTMLElement) => void,
): void {
  createNodeAsap(
    {
      selectNode: findStyle,
      createNode(head) {
        const style = createStyle(css);
        head.append(style);
        onPlaced(style);
      },
      updateNode(existing) {
        if (removeIndentation(css) !== removeIndentation(existing.textContent)) {
          existing.textContent = css;
        }
        onPlaced(existing);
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
  style.media = 'screen';
  style.textContent = css;
  return style;
}

/** Stops keeping the style in its place, but leaves it there. */
export function leaveStyle(): void {
  presence.abort();
}

export function removeStyle(): void {
  leaveStyle();
  removeNode(findStyle());
  document.documentElement.removeAttribute(MODE_ATTRIBUTE);
}

export function findStyle(): HTMLElement | null {
  return document.getElementById(STYLE_ID);
}

function removeIndentation(css: string): string {
  return css.replace(/^\s+/gm, '');
}

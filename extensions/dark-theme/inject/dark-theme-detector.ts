import { getSRGBLightness, isSameColor, parseColorWithCache } from '../shared/colors/parse.ts';
import type { RGBAColor } from '../shared/colors/parse.ts';
import type { DetectorHintRecord } from '../shared/site-fixes/records.ts';
import { isSystemDarkModeEnabled } from '../shared/system-color-scheme.ts';
import { isStyleLoading } from './dom/style-loading.ts';
import { endColorTransitions, withoutTransitions } from './dom/transitions.ts';
import { getVisibleElements } from './dom/visible-elements.ts';
import { whenSheetsAreRead } from './dynamic-theme-controller/kept-theme.ts';
import { canGroundBeDark } from './dynamic-theme/page/ground-colors.ts';
import { isOwnAdoptedSheet, isOwnSheet } from './dynamic-theme/sheets/own-sheets.ts';

const COLOR_SCHEME_META_SELECTOR = 'meta[name="color-scheme"]';

type Callback = (hasDarkTheme: boolean) => void;

let detection: AbortController | null = null;

/**
 * Finds out whether the page has a dark theme of its own, once it shows something. Calls back at
 * most once, and never after a later start.
 */
export function runDarkThemeDetector(callback: Callback, hints: DetectorHintRecord[] | null): void {
  stopDarkThemeDetector();
  const current = new AbortController();
  detection = current;
  const finish: Callback = (hasDarkTheme) => {
    current.abort();
    callback(hasDarkTheme);
  };

  const startCheck = (): void => {
    if (!current.signal.aborted) checkWhenPossible(() => runCheck(finish), current.signal);
  };

  const hint = hints?.[0];
  if (!hint) whenSheetsAreRead(startCheck);
  else if (hint.noDarkTheme) finish(false);
  else if (hint.systemTheme && isSystemDarkModeEnabled()) finish(true);
  else detectUsingHint(hint, () => finish(true), current.signal);
}

export function stopDarkThemeDetector(): void {
  detection?.abort();
  detection = null;
}

function checkWhenPossible(check: () => void, signal: AbortSignal): void {
  if (canCheckForStyle()) {
    check();
    return;
  }
  const checkIfPossible = (): void => {
    if (canCheckForStyle() || document.readyState === 'complete') check();
  };
  observe(document.documentElement, { childList: true }, checkIfPossible, signal);
  document.addEventListener('readystatechange', checkIfPossible, { signal });
  // The page is drawn once its style sheets are there, long before its images are. Whoever reads the
  // sheets has listened earlier, and is told first.
  document.addEventListener(
    'load',
    ({ target }) => target?.addEventListener('load', checkIfPossible, { signal, once: true }),
    { signal, capture: true },
  );
}

/** Whether the page shows something that has been styled. */
function canCheckForStyle(): boolean {
  const { body } = document;
  return (
    body !== null &&
    body.querySelector(':scope > :not(script, style, link)') !== null &&
    hasSomeStyle() &&
    !isStyleLoading() &&
    // Only while the page loads, as it makes the browser lay out the page.
    (document.readyState === 'complete' || (body.scrollHeight > 0 && body.clientHeight > 0))
  );
}

function hasSomeStyle(): boolean {
  return (
    document.querySelector(COLOR_SCHEME_META_SELECTOR) !== null ||
    [document.documentElement, document.body].some(hasOwnGround) ||
    Array.from(document.styleSheets).some((sheet) => sheet.ownerNode && !isOwnSheet(sheet))
  );
}

/** Asked of an element without any, its style would take a small page longer than all else here. */
function hasOwnGround(element: HTMLElement): boolean {
  return element.hasAttribute('style') && element.style.backgroundColor !== '';
}

function runCheck(callback: Callback): void {
  const meta = document.querySelector<HTMLMetaElement>(COLOR_SCHEME_META_SELECTOR);
  if (meta) {
    const { content } = meta;
    callback(content === 'dark' || (content.includes('dark') && isSystemDarkModeEnabled()));
    return;
  }
  callback(isMarkedAsDark() || (mustLookCloser() && withoutOwnStyles(hasBuiltInDarkTheme)));
}

/** To take our styles away and back also ends what fades from the page's colours to ours. */
function mustLookCloser(): boolean {
  return canGroundBeDark() || endColorTransitions();
}

function isMarkedAsDark(): boolean {
  const { documentElement: root, body } = document;
  return (
    root.classList.contains('dark') ||
    Boolean(body?.classList.contains('dark')) ||
    root.getAttribute('data-theme')?.toLowerCase() === 'dark'
  );
}

/** Everything runs in one go, so the page is never drawn without our styles. */
function withoutOwnStyles<Result>(read: () => Result): Result {
  const ownSheets = [
    ...Array.from(document.styleSheets).filter(isOwnSheet),
    ...document.adoptedStyleSheets.filter(isOwnAdoptedSheet),
  ].filter((sheet) => !sheet.disabled);

  // Where colours change in a transition, computed styles would still show ours.
  return withoutTransitions(() => {
    ownSheets.forEach((sheet) => (sheet.disabled = true));
    try {
      return read();
    } finally {
      ownSheets.forEach((sheet) => (sheet.disabled = false));
    }
  });
}

const OWN_BACKGROUND: RGBAColor = { r: 24, g: 26, b: 27, a: 1 };

/** Judges the colours of what stands in the viewport. */
function hasBuiltInDarkTheme(): boolean {
  const rootStyle = getComputedStyle(document.documentElement);
  if (rootStyle.filter.includes('invert(1)') || rootStyle.colorScheme === 'dark') return true;

  const rootColor = parseColorWithCache(rootStyle.backgroundColor);
  const visibleElements = getVisibleElements();
  // Beside and below a narrow page lies its root, which then shows the colours of the body.
  if (rootColor && isTransparent(rootColor)) visibleElements.delete(document.documentElement);
  if (![...visibleElements].every((element) => looksDark(getComputedStyle(element)))) return false;

  const bodyColor = document.body
    ? parseColorWithCache(getComputedStyle(document.body).backgroundColor)
    : { r: 0, g: 0, b: 0, a: 0 };
  if (!rootColor || !bodyColor) return false;

  const textColor = parseColorWithCache(rootStyle.color);
  if (isTransparent(rootColor) && isTransparent(bodyColor) && textColor) {
    return getLightness(textColor) > 0.5;
  }
  return coverLightness(bodyColor, coverLightness(rootColor, 1)) < 0.5;
}

function looksDark(style: CSSStyleDeclaration): boolean {
  const background = parseColorWithCache(style.backgroundColor);
  if (!background || isSameColor(background, OWN_BACKGROUND)) return false;
  if (background.a === 1) return getLightness(background) <= 0.6;
  const text = parseColorWithCache(style.color);
  return text !== null && getLightness(text) >= 0.4;
}

function getLightness({ r, g, b }: RGBAColor): number {
  return getSRGBLightness(r, g, b);
}

function isTransparent(color: RGBAColor): boolean {
  return color.a === 0;
}

function coverLightness(color: RGBAColor, groundLightness: number): number {
  return (1 - color.a) * groundLightness + color.a * getLightness(color);
}

/** Waits until the element that the hint names has the marks of the site's dark theme. */
function detectUsingHint(
  { target: targetSelector, match = [] }: DetectorHintRecord,
  onSuccess: () => void,
  signal: AbortSignal,
): void {
  const matchSelector = match.join(', ');
  if (!targetSelector || !matchSelector) return;

  function watchTarget(target: Element): void {
    const check = (): void => {
      if (target.matches(matchSelector)) onSuccess();
    };
    observe(target, { attributes: true }, check, signal);
    check();
  }

  const target = document.querySelector(targetSelector);
  if (target) {
    watchTarget(target);
    return;
  }
  const search = new AbortController();
  const findTarget = (): void => {
    const found = document.querySelector(targetSelector);
    if (!found) return;
    search.abort();
    watchTarget(found);
  };
  observe(
    document.documentElement,
    { childList: true, subtree: true },
    findTarget,
    AbortSignal.any([signal, search.signal]),
  );
}

function observe(
  target: Node,
  options: MutationObserverInit,
  report: () => void,
  signal: AbortSignal,
): void {
  const observer = new MutationObserver(report);
  observer.observe(target, options);
  signal.addEventListener('abort', () => observer.disconnect(), { once: true });
}

// Puts the dynamic theme into the page, keeps it there and takes it out again. The files beside this
// one hold what the theme adds to a page of its own accord; how the page's styles are themed is the
// business of `../dynamic-theme/`.
import { themeCacheKeys } from '../../shared/colors/modify.ts';
import type { KeptTheme } from '../../shared/messages.ts';
import type { ThemeRecord } from '../../shared/settings.ts';
import type { DynamicThemeFixRecord } from '../../shared/site-fixes/records.ts';
import { type ActiveTheme, getActiveTheme, setActiveTheme } from './active-theme.ts';
import { disableConflictingPlugins } from './conflicting-plugins.ts';
import { setIsDOMReady } from '../dom/document-readiness.ts';
import { removeDocumentVisibilityListener } from '../dom/document-visibility.ts';
import { observeHeadReplacement } from '../dom/head-replacement.ts';
import { limitRounds } from '../dom/limited-rounds.ts';
import { removeNode } from '../dom/nodes.ts';
import { emptyCaches } from '../dynamic-theme/caches.ts';
import { recolorPalette, releaseVariablesSheet } from '../dynamic-theme/values/color-palette.ts';
import { setLocalPropertiesSheet } from '../dynamic-theme/variables/local-properties.ts';
import { setIgnoredCSSURLs } from '../dynamic-theme/page/manageable-styles.ts';
import { MODE_ATTRIBUTE, SCHEME_ATTRIBUTE, StyleClass } from '../dynamic-theme/marks.ts';
import {
  removeDynamicStyleOverrides,
  stopWatchingForUpdates,
  themePageStyles,
} from './dynamic-overrides.ts';
import { claimPage, isPageLocked } from './instance-lock.ts';
import { stopKeepingTheme, useKeptTheme } from './kept-theme.ts';
import { changeMetaThemeColorWhenAvailable, restoreMetaThemeColor } from './meta-theme-color.ts';
import { removeAllMarks } from './own-marks.ts';
import { stopPageProxy } from './page-proxy-switch.ts';
import { stopDocumentPiPFontFix } from './picture-in-picture.ts';
import { selectRelevantFix } from './site-fix-selection.ts';
import {
  cleanFilterSelectors,
  createStaticStyleOverrides,
  scheduleInversionStyleUpdate,
} from './static-overrides.ts';
import { forgetStaticStyles } from './static-styles.ts';

/** Aborts when the theme leaves the page. */
let presence: AbortController | null = null;

/** What the page's styles were last written for. */
let appliedTheme: ActiveTheme | null = null;

export function createOrUpdateDynamicTheme(
  theme: ThemeRecord,
  fixes: DynamicThemeFixRecord[] | null,
  isIFrame: boolean,
  keptTheme?: KeptTheme,
): void {
  const active = { theme, fix: selectRelevantFix(location.href, fixes), isIFrame };
  setActiveTheme(active);
  // A page that comes back by Back or Forward has read its sheets.
  useKeptTheme(appliedTheme ? undefined : keptTheme, active);
  if (appliedTheme && differsInColorsOnly(appliedTheme, active)) {
    markPage(theme);
    emptyCaches('recolor');
    recolorPalette(theme);
    return;
  }

  emptyCaches('apply');
  if (appliedTheme && appliedTheme.theme.mode !== theme.mode) {
    emptyCaches('mode');
    cleanFilterSelectors();
  }
  setIgnoredCSSURLs(active.fix?.ignoreCSSUrl ?? []);
  if (theme.immediateModify) setIsDOMReady(() => true);
  presence ??= startPresence();
  if (document.head) applyTheme();
}

const colorKeys: ReadonlySet<string> = new Set(themeCacheKeys.filter((key) => key !== 'mode'));

/** Such a change needs no rule to be written again. */
function differsInColorsOnly(previous: ActiveTheme, next: ActiveTheme): boolean {
  const keys = Object.keys({ ...previous.theme, ...next.theme }) as Array<keyof ThemeRecord>;
  return (
    keys.every((key) => colorKeys.has(key) || previous.theme[key] === next.theme[key]) &&
    JSON.stringify(previous.fix) === JSON.stringify(next.fix)
  );
}

/** Applies the theme to the first head, and again to a page that is written anew. */
function startPresence(): AbortController {
  const controller = new AbortController();
  const keepTheme = limitRounds(() => {
    observeHeadReplacement(observer);
    if (document.head && !document.documentElement.hasAttribute(MODE_ATTRIBUTE)) applyTheme();
  });
  const observer = new MutationObserver(keepTheme);
  observeHeadReplacement(observer);
  controller.signal.addEventListener(
    'abort',
    () => {
      observer.disconnect();
      keepTheme.cancel();
    },
    { once: true },
  );
  return controller;
}

function applyTheme(): void {
  if (isPageLocked()) removeNode(document.querySelector(`.${StyleClass.fallback}`));
  else if (presence) claimPage(showTheme, removeDynamicTheme, presence.signal);
}

function showTheme(): void {
  const active = getActiveTheme();
  if (!active) return;
  markPage(active.theme);
  createStaticStyleOverrides(active);
  disableConflictingPlugins();
  themePageStyles(active);
  changeMetaThemeColorWhenAvailable(active.theme);
  appliedTheme = active;
}

function markPage({ mode }: ThemeRecord): void {
  document.documentElement.setAttribute(MODE_ATTRIBUTE, 'dynamic');
  document.documentElement.setAttribute(SCHEME_ATTRIBUTE, mode === 1 ? 'dark' : 'dimmed');
}

/** Takes every trace of the theme out of the page. */
export function removeDynamicTheme(): void {
  cleanDynamicThemeCache();
  removeDynamicStyleOverrides();
  stopPageProxy();
  stopDocumentPiPFontFix();
  restoreMetaThemeColor();
  forgetStaticStyles();
  removeAllMarks();
}

/** Stops all work and forgets what is known of the page, but leaves the page as it looks. */
export function cleanDynamicThemeCache(): void {
  presence?.abort();
  presence = null;
  appliedTheme = null;
  setActiveTheme(null);
  removeDocumentVisibilityListener();
  stopWatchingForUpdates();
  stopKeepingTheme();
  scheduleInversionStyleUpdate.cancel();
  cleanFilterSelectors();
  releaseVariablesSheet();
  setLocalPropertiesSheet(null);
  emptyCaches('remove');
}

import {
  MessageTypeBGtoCS,
  MessageTypeCStoBG,
  MessageTypeCStoUI,
  MessageTypeUItoCS,
} from '../shared/messages.ts';
import type {
  FilterThemeMessageData,
  DynamicThemeMessageData,
  MessageBGtoCS,
  MessageCStoBG,
  MessageCStoUI,
  MessageUItoCS,
} from '../shared/messages.ts';
import {
  isSystemDarkModeEnabled,
  runColorSchemeChangeDetector,
  stopColorSchemeChangeDetector,
} from '../shared/system-color-scheme.ts';
import { scriptId, sendMessage } from './background-channel.ts';
import { runDarkThemeDetector, stopDarkThemeDetector } from './dark-theme-detector.ts';
import { isStyleLoading } from './dom/style-loading.ts';
import { endTransitions } from './dom/transitions.ts';
import {
  cleanDynamicThemeCache,
  createOrUpdateDynamicTheme,
  removeDynamicTheme,
} from './dynamic-theme-controller/dynamic-theme.ts';
import { collectCSS } from './export-css.ts';
import { createOrUpdateStyle, findStyle, leaveStyle, removeStyle } from './filter-style.ts';
import { writeEnabledForHost } from './host-memory.ts';

const lifetime = new AbortController();

/** Aborts when the extension no longer serves this copy of the script. */
export const lifetimeSignal = lifetime.signal;

/** Tells the background that this frame is here; it answers with the frame's theme. */
export function connect(): void {
  report({ type: MessageTypeCStoBG.DOCUMENT_CONNECT, scriptId, data: getColorSchemeReport() });
}

export function followBackground(): void {
  browser.runtime.onMessage.addListener(onMessage);
}

export function reportColorScheme(): void {
  runColorSchemeChangeDetector((isDark) => {
    report({ type: MessageTypeCStoBG.COLOR_SCHEME_CHANGE, data: { isDark } });
  });
}

export function reportPageLife(): void {
  listenToPageLife();
  // A page that writes itself anew drops every listener, ours too.
  const observer = new MutationObserver(listenToPageLife);
  observer.observe(document, { childList: true });
  lifetimeSignal.addEventListener('abort', () => observer.disconnect(), { once: true });
}

function listenToPageLife(): void {
  const options = { passive: true, signal: lifetimeSignal };
  window.addEventListener('pagehide', onPageHide, options);
  window.addEventListener('pageshow', onPageShow, options);
  window.addEventListener('freeze', onFreeze, options);
  window.addEventListener('resume', onResume, options);
}

function onPageHide({ persisted }: PageTransitionEvent): void {
  if (!persisted) report({ type: MessageTypeCStoBG.DOCUMENT_FORGET, scriptId });
}

/** A page that comes back by Back or Forward has missed what changed in the meantime. */
function onPageShow({ persisted }: PageTransitionEvent): void {
  if (persisted) connect();
}

function onFreeze(): void {
  report({ type: MessageTypeCStoBG.DOCUMENT_FREEZE });
}

function onResume(): void {
  report({ type: MessageTypeCStoBG.DOCUMENT_RESUME, scriptId, data: getColorSchemeReport() });
}

function getColorSchemeReport(): { isDark: boolean } {
  return { isDark: isSystemDarkModeEnabled() };
}

function report(message: MessageCStoBG | MessageCStoUI): void {
  if (lifetimeSignal.aborted) return;
  void sendMessage(message).then((result) => {
    if (result === 'unsupported-sender') {
      removeStyle();
      removeDynamicTheme();
      stop();
    } else if (result === 'extension-gone') {
      stop();
    }
  });
}

/** Leaves the page as it looks; a newer copy of the script takes it over. */
function stop(): void {
  lifetime.abort();
  leaveStyle();
  cleanDynamicThemeCache();
  stopDarkThemeDetector();
  stopColorSchemeChangeDetector();
}

function onMessage(message: MessageBGtoCS | MessageUItoCS): void {
  if (message.type === MessageTypeUItoCS.EXPORT_CSS) {
    void sendExportedCSS();
    return;
  }
  // The answers to fetch requests have a listener of their own.
  if (message.type === MessageTypeBGtoCS.FETCH_RESPONSE || message.scriptId !== scriptId) return;

  switch (message.type) {
    case MessageTypeBGtoCS.ADD_CSS_FILTER:
      showStyleSheet(message.data, 'filter');
      break;
    case MessageTypeBGtoCS.ADD_STATIC_THEME:
      showStyleSheet(message.data, 'static');
      break;
    case MessageTypeBGtoCS.ADD_DYNAMIC_THEME:
      showDynamicTheme(message.data);
      break;
    case MessageTypeBGtoCS.CLEAN_UP:
      showAtOnce(() => {
        removeStyle();
        removeDynamicTheme();
      });
      stopDarkThemeDetector();
      writeEnabledForHost(false);
      break;
  }
}

function showStyleSheet(data: FilterThemeMessageData, type: 'filter' | 'static'): void {
  showAtOnce(() => {
    removeDynamicTheme();
    createOrUpdateStyle(data, type);
  });
  writeEnabledForHost(true);
  yieldToDarkPage(data, removeStyle);
}

function showDynamicTheme(data: DynamicThemeMessageData): void {
  showAtOnce(() => {
    removeStyle();
    createOrUpdateDynamicTheme(data.theme, data.fixes, data.isIFrame);
  });
  writeEnabledForHost(true);
  yieldToDarkPage(data, removeDynamicTheme);
}

/** Takes the theme away again if the page turns out to have a dark one of its own. */
function yieldToDarkPage(
  { detectDarkTheme, detectorHints }: FilterThemeMessageData | DynamicThemeMessageData,
  removeTheme: () => void,
): void {
  // A detection for an earlier theme would take away this one.
  stopDarkThemeDetector();
  if (!detectDarkTheme) return;
  runDarkThemeDetector((hasDarkTheme) => {
    if (!hasDarkTheme) return;
    showAtOnce(removeTheme);
    writeEnabledForHost(false);
    report({ type: MessageTypeCStoBG.DARK_THEME_DETECTED });
  }, detectorHints);
}

/**
 * Filters turn colours around: where the page fades from one to another, a dark page would turn white
 * first when a filter comes or goes.
 */
function showAtOnce(change: () => void): void {
  const hadStyle = findStyle() !== null;
  change();
  if (!hadStyle && !findStyle()) return;
  // What has never been shown doesn't fade.
  if (document.body && !isStyleLoading()) endTransitions();
}

async function sendExportedCSS(): Promise<void> {
  report({ type: MessageTypeCStoUI.EXPORT_CSS_RESPONSE, data: await collectCSS() });
}

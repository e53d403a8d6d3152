import {
  MessageTypeBGtoCS,
  MessageTypeCStoBG,
  MessageTypeCStoUI,
  MessageTypeUItoCS,
} from '../shared/messages.ts';
import type {
  MessageBGtoCS,
  MessageCStoBG,
  MessageCStoUI,
  MessageUItoCS,
  TabMessage,
} from '../shared/messages.ts';
import {
  isSystemDarkModeEnabled,
  runColorSchemeChangeDetector,
  stopColorSchemeChangeDetector,
} from '../shared/system-color-scheme.ts';
import { scriptId, sendMessage } from './background-channel.ts';
import { MODE_ATTRIBUTE, StyleClass } from './dynamic-theme/marks.ts';
import { writeEnabledForHost } from './host-memory.ts';
import { forgetThemingScript, getThemingScript } from './theming-script.ts';
import type { ThemingScript } from './theming-script.ts';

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
  if (persisted) return;
  report({ type: MessageTypeCStoBG.DOCUMENT_FORGET, scriptId });
  forgetThemingScript();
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
      removeFallbackStyle();
      stop();
    } else if (result === 'extension-gone') {
      stop();
    }
  });
}

/** Leaves the page as it looks; a newer copy of the script takes it over. */
function stop(): void {
  lifetime.abort();
  getThemingScript()?.stop();
  stopColorSchemeChangeDetector();
}

function onMessage(message: MessageBGtoCS | MessageUItoCS): void {
  if (message.type === MessageTypeUItoCS.EXPORT_CSS) {
    void sendExportedCSS();
    return;
  }
  // The answers to fetch requests have a listener of their own.
  if (message.type === MessageTypeBGtoCS.FETCH_RESPONSE || message.scriptId !== scriptId) return;
  void followMessage(message);
}

let latestMessage: TabMessage | null = null;

async function followMessage(message: TabMessage): Promise<void> {
  latestMessage = message;
  if (message.type === MessageTypeBGtoCS.CLEAN_UP && !hasTheme()) {
    removeFallbackStyle();
    writeEnabledForHost(false);
    return;
  }
  const theming = getThemingScript() ?? (await loadThemingScript());
  if (!theming || message !== latestMessage || lifetimeSignal.aborted) return;
  if (message.type === MessageTypeBGtoCS.CLEAN_UP) theming.removeTheme();
  else theming.showTheme(message, reportDarkTheme);
}

/** It can also be that of an earlier copy of the extension. */
function hasTheme(): boolean {
  return Boolean(getThemingScript() ?? document.querySelector(`:root[${MODE_ATTRIBUTE}]`));
}

function reportDarkTheme(): void {
  report({ type: MessageTypeCStoBG.DARK_THEME_DETECTED });
}

function removeFallbackStyle(): void {
  document.querySelector(`style.${StyleClass.fallback}`)?.remove();
}

/** The browser brings the script only while it has to expect themes. */
async function loadThemingScript(): Promise<ThemingScript | undefined> {
  await sendMessage({ type: MessageTypeCStoBG.LOAD_THEMING });
  return getThemingScript();
}

async function sendExportedCSS(): Promise<void> {
  const theming = getThemingScript() ?? (await loadThemingScript());
  if (!theming) return;
  report({ type: MessageTypeCStoUI.EXPORT_CSS_RESPONSE, data: await theming.collectCSS() });
}

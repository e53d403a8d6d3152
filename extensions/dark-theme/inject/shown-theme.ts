import { MessageTypeBGtoCS } from '../shared/messages.ts';
import type { DynamicThemeMessageData, ThemeMessage } from '../shared/messages.ts';
import { runDarkThemeDetector, stopDarkThemeDetector } from './dark-theme-detector.ts';
import { isStyleLoading } from './dom/style-loading.ts';
import { endTransitions } from './dom/transitions.ts';
import {
  createOrUpdateDynamicTheme,
  removeDynamicTheme,
} from './dynamic-theme-controller/dynamic-theme.ts';
import { createOrUpdateStyle, findStyle, removeStyle } from './filter-style.ts';
import { writeEnabledForHost } from './host-memory.ts';

export function showTheme(message: ThemeMessage, onDarkTheme: () => void): void {
  showAtOnce(() => writeTheme(message));
  writeEnabledForHost(true);
  // A detection for an earlier theme would take away this one.
  stopDarkThemeDetector();
  const { detectDarkTheme, detectorHints } = message.data;
  if (!detectDarkTheme) return;
  runDarkThemeDetector((hasDarkTheme) => {
    if (!hasDarkTheme) return;
    removeTheme();
    onDarkTheme();
  }, detectorHints);
}

function writeTheme(message: ThemeMessage): void {
  switch (message.type) {
    case MessageTypeBGtoCS.ADD_CSS_FILTER:
      removeDynamicTheme();
      createOrUpdateStyle(message.data, 'filter');
      break;
    case MessageTypeBGtoCS.ADD_STATIC_THEME:
      removeDynamicTheme();
      createOrUpdateStyle(message.data, 'static');
      break;
    case MessageTypeBGtoCS.ADD_DYNAMIC_THEME:
      showDynamicTheme(message.data);
      break;
  }
}

function showDynamicTheme({ theme, fixes, isIFrame, keptTheme }: DynamicThemeMessageData): void {
  removeStyle();
  createOrUpdateDynamicTheme(theme, fixes, isIFrame, keptTheme);
}

export function removeTheme(): void {
  showAtOnce(() => {
    removeStyle();
    removeDynamicTheme();
  });
  stopDarkThemeDetector();
  writeEnabledForHost(false);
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

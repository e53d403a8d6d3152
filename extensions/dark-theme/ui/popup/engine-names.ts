import { ThemeEngine } from '../../shared/settings.ts';
import { getLocalMessage } from '../services/local-message.ts';

/** In the order in which they are offered. */
export const engineNames: [ThemeEngine, string][] = [
  [ThemeEngine.dynamicTheme, getLocalMessage('engine_dynamic')],
  [ThemeEngine.cssFilter, getLocalMessage('engine_filter')],
  [ThemeEngine.svgFilter, getLocalMessage('engine_filter_plus')],
  [ThemeEngine.staticTheme, getLocalMessage('engine_static')],
];

/*
 * Starts the script in a frame, or wakes a copy that already runs there, for which `connect` alone
 * is called again.
 */
import {
  connect,
  followBackground,
  lifetimeSignal,
  reportColorScheme,
  reportPageLife,
} from './controller.ts';
import { reviveFallbackStyle } from './fallback-revival.ts';
import { startOrWakeCopy } from './running-copy.ts';

startOrWakeCopy(start, connect, lifetimeSignal);

function start(): void {
  reviveFallbackStyle();
  reportColorScheme();
  followBackground();
  connect();
  reportPageLife();
}

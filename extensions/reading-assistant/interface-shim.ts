/**
 * Gives the page script the interface of a userscript manager. Its exports become free names of the
 * closure in which the page script runs; nothing of it lands on the page's window.
 */
import type { Handover } from './bridge-messages.ts';
import type { GmNotification } from './core/userscript-interface.ts';
import { connectToExtension } from './shim/extension-port.ts';
import { showNotice } from './shim/page-notice.ts';
import { createValueStore } from './shim/value-store.ts';
import { SCRIPT_VERSION } from './core/script-version.ts';

export { registerMenuCommand as GM_registerMenuCommand } from './shim/page-menu.ts';
export { unregisterMenuCommand as GM_unregisterMenuCommand } from './shim/page-menu.ts';

const { port, bridgeToken, storedValues, storeValue, resources } = takeHandover();
const values = createValueStore(storedValues, storeValue);

export const GM_getValue = values.read;
export const GM_setValue = values.write;
export const GM_deleteValue = values.remove;
export const GM_addValueChangeListener = values.listen;
export const GM_xmlhttpRequest = connectToExtension(port, bridgeToken, values.refresh);
export const GM_info = { script: { version: SCRIPT_VERSION } };

/** A link in the page saves files just as well. */
export const GM_download = undefined;

export function GM_getResourceURL(name: keyof Handover['resources']): string {
  return resources[name];
}

export function GM_addStyle(css: string): void {
  const style = document.createElement('style');
  style.textContent = css;
  (document.head ?? document.documentElement).append(style);
}

export function GM_notification(notification: string | GmNotification, title?: string): void {
  showNotice(typeof notification === 'string' ? { text: notification, title } : notification);
}

/** Taking it away also tells the content script that this script was allowed to run. */
function takeHandover(): Handover {
  const script = document.currentScript as HTMLScriptElement;
  const handover = script.yarrowen;
  delete script.yarrowen;
  if (!handover) throw new Error('Nothing was handed over');
  return handover;
}

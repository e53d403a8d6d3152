/**
 * Gives the page script the interface of a userscript manager: the build puts these exports in the
 * place of its free names. Nothing of it lands on the page's window.
 */
import type { Handover } from './bridge-messages.ts';
import { SCRIPT_VERSION } from './core/script-version.ts';
import type { GmNotification, GmRequestDetails } from './core/userscript-interface.ts';
import { connectToExtension } from './shim/extension-port.ts';
import { showNotice } from './shim/page-notice.ts';
import { createValueStore, type ValueStore } from './shim/value-store.ts';

export { registerMenuCommand as GM_registerMenuCommand } from './shim/page-menu.ts';
export { unregisterMenuCommand as GM_unregisterMenuCommand } from './shim/page-menu.ts';

let values: ValueStore;
let sendRequest: (details: GmRequestDetails) => void;
let resources: Handover['resources'];

/** Has to come before any use of values, requests and resources. */
export function connect(handover: Handover): void {
  values = createValueStore(handover);
  sendRequest = connectToExtension(handover.port, handover.bridgeToken, values);
  resources = handover.resources;
  GM_info.isIncognito = handover.isIncognito;
}

export const GM_getValue: ValueStore['read'] = (key, fallback) => values.read(key, fallback);
export const GM_setValue: ValueStore['write'] = (key, value) => values.write(key, value);
export const GM_deleteValue: ValueStore['remove'] = (key) => values.remove(key);
export const GM_addValueChangeListener: ValueStore['listen'] = (key, callback) =>
  values.listen(key, callback);
export const GM_settleValues: ValueStore['settle'] = () => values.settle();
export const GM_xmlhttpRequest = (details: GmRequestDetails): void => sendRequest(details);
export const GM_info = { script: { version: SCRIPT_VERSION }, isIncognito: false };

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

/**
 * Gives the page script the interface of a userscript manager: the build puts these exports in the
 * place of its free names. Nothing of it lands on the page's window.
 */
import type { Handover } from './bridge-messages.ts';
import type { GmNotification } from './core/userscript-interface.ts';
import { connectToExtension } from './shim/extension-port.ts';
import { showNotice } from './shim/page-notice.ts';
import { createValueStore, type ValueStore } from './shim/value-store.ts';
import { SCRIPT_VERSION } from './core/script-version.ts';

export { registerMenuCommand as GM_registerMenuCommand } from './shim/page-menu.ts';
export { unregisterMenuCommand as GM_unregisterMenuCommand } from './shim/page-menu.ts';

export let GM_getValue: ValueStore['read'];
export let GM_setValue: ValueStore['write'];
export let GM_deleteValue: ValueStore['remove'];
export let GM_addValueChangeListener: ValueStore['listen'];
export let GM_xmlhttpRequest: ReturnType<typeof connectToExtension>;
export const GM_info = { script: { version: SCRIPT_VERSION } };
let resources: Handover['resources'];

/** Until then, nothing but the menu and the notices works. */
export function connect(handover: Handover): void {
  const values = createValueStore(handover.storedValues, handover.storeValue);
  GM_getValue = values.read;
  GM_setValue = values.write;
  GM_deleteValue = values.remove;
  GM_addValueChangeListener = values.listen;
  GM_xmlhttpRequest = connectToExtension(handover.port, handover.bridgeToken, values.refresh);
  resources = handover.resources;
}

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

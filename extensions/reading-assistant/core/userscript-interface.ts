/**
 * The interface of a userscript manager, against which the page script is written. Its operations
 * are free names of the scope that the page script runs in: a userscript manager provides them there,
 * and the extension's build puts its own in their place. Nothing imports them.
 */

/** One cross-origin request. Exactly one of the three callbacks runs, once. */
export interface GmRequestDetails extends GmRequestOptions {
  /** Has a userscript manager leave out the reader's cookies. The extension decides by itself. */
  anonymous?: boolean;
  /** Any HTTP answer, whatever its status. */
  onload?: (response: GmResponse) => void;
  /** A failure of the network; also a time-out when `ontimeout` is missing. */
  onerror?: (response: GmResponse) => void;
  ontimeout?: (response?: GmResponse) => void;
}

/** The part of a request that can travel through a message. */
export interface GmRequestOptions {
  /** "GET" when absent. */
  method?: string;
  url: string;
  headers?: Record<string, string>;
  data?: string;
  /** Milliseconds. */
  timeout?: number;
  /** "json" has the reply parsed; a reply that does not parse arrives as text. */
  responseType?: 'json' | 'text';
}

export interface GmResponse {
  /** 0 when there was no answer: `statusText` then says "timeout" or "error". */
  status: number;
  statusText: string;
  responseText: string;
  /** One "name: value" line for each header, each ended by CR LF. */
  responseHeaders: string;
  /** The address that answered, after redirects. */
  finalUrl: string;
  response: unknown;
  readyState: number;
  error?: string;
}

export interface GmNotification {
  text: string;
  title?: string;
}

export interface GmDownload {
  url: string;
  name: string;
  saveAs?: boolean;
  onload?: () => void;
  onerror?: (error?: unknown) => void;
}

export type ValueChangeCallback = (
  key: string,
  oldValue: unknown,
  newValue: unknown,
  /** Whether another page made the change. */
  remote: boolean,
) => void;

declare global {
  /**
   * Reads a stored value, or the fallback when the key is absent. The result is a copy. The type of
   * the fallback is taken on trust: this script alone writes its store, and values from outside
   * (backup files) are checked before they are stored.
   */
  function GM_getValue(key: string): unknown;
  function GM_getValue(key: string, fallback: boolean): boolean;
  function GM_getValue(key: string, fallback: number): number;
  function GM_getValue(key: string, fallback: string): string;
  function GM_getValue<T>(key: string, fallback: T): T;
  /** The next read already sees the value. */
  function GM_setValue(key: string, value: unknown): void;
  function GM_deleteValue(key: string): void;
  /** Missing where nobody reports other pages' changes: check before use. */
  var GM_addValueChangeListener:
    | ((key: string, callback: ValueChangeCallback) => unknown)
    | undefined;
  /** Missing in userscript managers. `settleStoredValues` says what it is for. */
  var GM_settleValues: (() => Promise<boolean>) | undefined;
  function GM_xmlhttpRequest(details: GmRequestDetails): unknown;
  function GM_registerMenuCommand(label: string, run: () => void): number | string;
  function GM_unregisterMenuCommand(id: number | string): void;
  function GM_notification(text: string, title?: string): void;
  function GM_notification(notification: GmNotification): void;
  /** Missing in some managers: check before use. */
  var GM_download: ((details: GmDownload) => unknown) | undefined;
  function GM_getResourceURL(name: 'yIcon' | 'santaHat'): string;
  function GM_addStyle(css: string): unknown;
  /** Not every manager says whether the page stands in a private window. */
  var GM_info: { script: { version: string }; isIncognito?: boolean } | undefined;
}

/**
 * What travels between the page and the extension:
 *
 *   page script → interface shim ══ message port ══ content script ── runtime message → network proxy
 *                        └── storeValue, requestValues ───┘
 *
 * Scripts of the site can read every window message, so the port and the functions are handed over
 * in a call. The function that takes them came from the page's world before any of those scripts ran.
 */
import type { GmRequestOptions, GmResponse } from './core/userscript-interface.ts';

/** What the content script starts the page script with. */
export interface Handover {
  port: MessagePort;
  /** Every message over the port carries it. */
  bridgeToken: string;
  /** The stored values as JSON texts, parsed when they are read. */
  storedValues: Record<string, string>;
  storeValue: StoreValue;
  /** Has all values sent as they are once the page's writes are through. */
  requestValues: () => void;
  /** As data addresses: the site could know the reader again by an address of the extension. */
  resources: Record<'yIcon' | 'santaHat', string>;
  /** Whether the page stands in a private window. */
  isIncognito: boolean;
}

/**
 * Stores a value as JSON text, or deletes it when there is none, and gives the write's number. A
 * function, because a message that is sent while the page is being left comes too late.
 */
export type StoreValue = (key: string, text?: string) => number;

/** From the page. */
export interface BridgeMessage {
  bridgeToken: string;
  type: 'GM_xmlhttpRequest';
  requestId: number;
  details: GmRequestOptions;
}

/** To the page. */
export type BridgeReport = { bridgeToken: string } & (
  | { type: 'GM_xmlhttpRequest_response'; requestId: number; response: GmResponse }
  | ({ type: 'fresh_values' } & FreshValues)
  | { type: 'lost_write'; key: string }
);

/** Stored values as they are now; other pages may have changed them. */
export interface FreshValues {
  /** Those that were read, or null for all that pages share. */
  keys: string[] | null;
  /** JSON texts. What was read and is missing here is not stored any more. */
  values: Record<string, string>;
  /** The page's last write that they contain. */
  lastWrite: number;
}

/** The log, token buckets and locks change all the time, so every page keeps to its own copy. */
export function isSharedKey(key: string): boolean {
  return !isLock(key) && !/^ao3_(log_history$|token_bucket_)/.test(key);
}

/** Whether it guards a service's tokens or keys. */
export function isLock(key: string): boolean {
  return /_(rate_limit|key)_lock(_|$)/.test(key);
}

/** From the content script to the network proxy, which answers with a `GmResponse`. */
export interface RequestMessage {
  type: 'GM_xmlhttpRequest';
  details: GmRequestOptions;
}

/** From the content script to the background script: a value that a page writes while it is left. */
export interface LateWriteMessage {
  type: 'late_write';
  key: string;
  /** JSON; none deletes the value. */
  text?: string;
}

/** Bounds a request that states no time of its own. */
export const DEFAULT_TIMEOUT_MS = 30_000;

const NETWORK_ERROR = '网络请求错误';

/** What a request gets when there was no answer. */
export function failedResponse(url: string, error: unknown): GmResponse {
  const message = (error instanceof Error && error.message) || NETWORK_ERROR;
  return {
    ...NO_ANSWER,
    statusText: 'error',
    responseText: message,
    finalUrl: url,
    error: message,
  };
}

export function timedOutResponse(url: string): GmResponse {
  return { ...NO_ANSWER, statusText: 'timeout', finalUrl: url, error: '请求超时' };
}

const NO_ANSWER = {
  status: 0,
  responseText: '',
  responseHeaders: '',
  response: null,
  readyState: 0,
};

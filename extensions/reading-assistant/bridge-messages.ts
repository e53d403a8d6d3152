/**
 * What travels between the page and the extension:
 *
 *   page script → interface shim ══ message port ══ content script ── runtime message → network proxy
 *
 * Scripts of the site can read every window message, so the port is handed over beside the injected
 * script's text.
 */
import type { GmRequestOptions, GmResponse } from './core/userscript-interface.ts';

/** Handed by the content script to the script element that it injects. */
export interface Handover {
  port: MessagePort;
  /** Every message over the port carries it. */
  bridgeToken: string;
  /** Every stored value as JSON text, parsed when it is read. */
  storedValues: Record<string, string>;
  resources: Record<'yIcon' | 'santaHat', string>;
}

export type BridgeMessage = { bridgeToken: string } & (
  | { type: 'GM_setValue'; key: string; value: unknown }
  | { type: 'GM_deleteValue'; key: string }
  | { type: 'GM_xmlhttpRequest'; requestId: number; details: GmRequestOptions }
);

export interface BridgeResponse {
  bridgeToken: string;
  type: 'GM_xmlhttpRequest_response';
  requestId: number;
  response: GmResponse;
}

/** From the content script to the network proxy, which answers with a `GmResponse`. */
export interface RequestMessage {
  type: 'GM_xmlhttpRequest';
  details: GmRequestOptions;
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

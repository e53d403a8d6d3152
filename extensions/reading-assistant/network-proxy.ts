/**
 * The background script: performs the page script's requests with the extension's permissions, and
 * stores what a page writes while it is left.
 */
import {
  DEFAULT_TIMEOUT_MS,
  failedResponse,
  timedOutResponse,
  type LateWriteMessage,
  type RequestMessage,
} from './bridge-messages.ts';
import { carriesCookies } from './core/carries-cookies.ts';
import type { GmRequestOptions, GmResponse } from './core/userscript-interface.ts';
import { writeValue } from './write-value.ts';

const SITE_HOSTS = ['archiveofourown.org', 'www.archiveofourown.org'];

browser.runtime.onMessage.addListener((message: unknown, sender) => {
  if (isMessage<LateWriteMessage>(message, 'late_write')) {
    return isFromTheSite(sender) ? writeValue(message.key, message.text) : undefined;
  }
  if (!isMessage<RequestMessage>(message, 'GM_xmlhttpRequest')) return undefined;
  const { details } = message;
  if (!isOpenPage(sender) || !isFromTheSite(sender) || !isWebAddress(details.url)) {
    return Promise.resolve(failedResponse(details.url, null));
  }
  return performRequest(details);
});

function isMessage<Message extends { type: string }>(
  message: unknown,
  type: Message['type'],
): message is Message {
  return (
    typeof message === 'object' && message !== null && 'type' in message && message.type === type
  );
}

function isFromTheSite({ id, url }: browser.runtime.MessageSender): boolean {
  if (id !== browser.runtime.id || !url) return false;
  return isWebAddress(url) && SITE_HOSTS.includes(new URL(url).hostname);
}

function isOpenPage({ tab, frameId }: browser.runtime.MessageSender): boolean {
  return tab !== undefined && frameId === 0;
}

function isWebAddress(address: string): boolean {
  return URL.canParse(address) && /^https?:$/.test(new URL(address).protocol);
}

async function performRequest(details: GmRequestOptions): Promise<GmResponse> {
  // The signal also ends an answer whose body does not come to its end.
  const signal = AbortSignal.timeout(details.timeout || DEFAULT_TIMEOUT_MS);
  const isAskedAsReader = carriesCookies(details);
  try {
    const response = await fetch(details.url, {
      method: details.method || 'GET',
      headers: { ...details.headers, ...getServiceHeaders(details.url) },
      body: details.data || undefined,
      // Firefox takes permitted hosts for the extension's own and would send the reader's cookies.
      credentials: isAskedAsReader ? 'include' : 'omit',
      signal,
    });
    // What GitHub shows to its reader is not for scripts of the site, which can listen in on ours.
    const body = isAskedAsReader ? '' : await response.text();
    return describeResponse(response, body, details.responseType);
  } catch (error) {
    return signal.aborted ? timedOutResponse(details.url) : failedResponse(details.url, error);
  }
}

function getServiceHeaders(address: string): Record<string, string> {
  if (new URL(address).hostname !== 'api.anthropic.com') return {};
  // Anthropic refuses requests that carry an extension's origin unless they bring this header.
  return { 'anthropic-dangerous-direct-browser-access': 'true' };
}

function describeResponse(
  { status, statusText, headers, url }: Response,
  body: string,
  responseType: GmRequestOptions['responseType'],
): GmResponse {
  const response = responseType === 'json' ? parseOrKeep(body) : body;
  return {
    status,
    statusText,
    responseText: typeof response === 'string' ? response : JSON.stringify(response),
    responseHeaders: Array.from(headers, ([name, value]) => `${name}: ${value}\r\n`).join(''),
    finalUrl: url,
    response,
    readyState: 4,
  };
}

function parseOrKeep(body: string): unknown {
  try {
    return JSON.parse(body);
  } catch {
    return body;
  }
}

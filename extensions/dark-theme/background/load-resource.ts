import { isPublicAddress } from '../shared/cross-origin-gate.ts';
import type { FetchRequestData } from '../shared/messages.ts';
import { getOKResponse, readResponseAsDataURL } from '../shared/ok-response.ts';
import { getDuration } from '../shared/time-windows.ts';

const PAGE_RESOURCE_TIMEOUT = getDuration({ seconds: 30 });
const MAX_PAGE_RESOURCE_BYTES = 16 * 1024 * 1024;

export interface PageRequest extends FetchRequestData {
  /** From a private window, which must leave nothing on the disk. */
  isPrivate?: boolean;
}

/** Reads any file as text; without a timeout, in milliseconds, it waits for as long as it takes. */
export function readText(url: string, timeout = 0): Promise<string> {
  return new Promise((resolve, reject) => {
    const request = new XMLHttpRequest();
    const fail = () => reject(new Error(`${request.status}: ${request.statusText}`));
    request.open('GET', url);
    request.overrideMimeType('text/plain');
    request.timeout = timeout;
    request.onload = () => {
      if (request.status < 200 || request.status > 299) fail();
      else resolve(request.responseText);
    };
    request.onerror = fail;
    request.ontimeout = () => reject(new Error('File loading stopped due to timeout'));
    request.send();
  });
}

/** Whether a page of `origin` may have the address read for it. */
export function mayPageRead(address: string, origin: string): boolean {
  return isOwnAddress(address, origin) || isPublicAddress(new URL(address));
}

export function isOwnAddress(address: string, origin: string): boolean {
  const url = new URL(address);
  return ['http:', 'https:'].includes(url.protocol) && url.origin === origin;
}

/** Loads a resource that a page asks for, as text or as a data URL. Asks twice if the line breaks off. */
export async function loadForPage(request: PageRequest): Promise<string> {
  try {
    return await loadOnce(request);
  } catch (error) {
    // Only failures of the line have this type. A server that has answered isn't asked again. Where a
    // blocker stops both requests, the page must not wait for them.
    if (!(error instanceof TypeError)) throw error;
    return loadOnce(request);
  }
}

/**
 * We reach addresses that the page can't, so a redirect must not lead from an allowed address to one on
 * this machine or its network.
 */
async function loadOnce(request: PageRequest): Promise<string> {
  const { url, responseType, mimeType, origin } = request;
  const signal = AbortSignal.timeout(PAGE_RESOURCE_TIMEOUT);
  const credentialsOrigin = responseType === 'text' ? origin : undefined;
  const response = await getOKResponse(url, mimeType, credentialsOrigin, {
    signal,
    cache: getCacheMode(request),
  });
  // What a foreign address answers is kept for every site, so it must be public for each of them.
  const finalOrigin = isOwnAddress(url, origin) ? origin : '';
  if (!mayPageRead(response.url, finalOrigin)) {
    throw new Error(`Redirected to a refused address when loading ${url}`);
  }
  const checked = await readWithin(MAX_PAGE_RESOURCE_BYTES, response);
  return responseType === 'text' ? checked.text() : readResponseAsDataURL(checked);
}

/** The browser keeps one cache for us and another for the pages of each site. */
function getCacheMode({ responseType, isPrivate }: PageRequest): RequestCache {
  if (isPrivate) return 'no-store';
  // An outdated style sheet would not go with the one that the page shows.
  return responseType === 'text' ? 'default' : 'force-cache';
}

/** The same response, read to its end unless that is too far away. */
async function readWithin(maxBytes: number, { body, headers, url }: Response): Promise<Response> {
  const chunks: Uint8Array<ArrayBuffer>[] = [];
  let bytes = 0;
  for await (const chunk of body ?? []) {
    bytes += chunk.byteLength;
    if (bytes > maxBytes) throw new Error(`More than ${maxBytes} bytes when loading ${url}`);
    chunks.push(chunk);
  }
  return new Response(new Blob(chunks), { headers });
}

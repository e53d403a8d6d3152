// Loads the style sheets and images of a page for us to read. What belongs to the page's own origin
// is fetched from here, anything else by the background.
import { shouldIgnoreCors } from '../../../shared/cross-origin-gate.ts';
import { MessageTypeBGtoCS, MessageTypeCStoBG } from '../../../shared/messages.ts';
import type {
  FetchRequestData,
  FetchResponseMessage,
  MessageBGtoCS,
  MessageCStoBG,
} from '../../../shared/messages.ts';
import { getOKResponse, readResponseAsDataURL } from '../../../shared/ok-response.ts';
import { addReadyStateCompleteListener } from '../../dom/document-readiness.ts';
import { getPageObject } from '../../dom/page-world.ts';
import { parseURL } from '../../dom/urls.ts';

export async function loadAsText(url: string, mimeType?: string, origin?: string): Promise<string> {
  const response = await getOKResponse(url, mimeType, isOfTopSite() ? origin : undefined);
  return response.text();
}

/**
 * Requests of content scripts carry the cookies that a site has in the address bar. Its frames on other
 * sites have their own, or it would know the reader there.
 */
function isOfTopSite(): boolean {
  try {
    return top?.location.origin === self.origin;
  } catch {
    return false;
  }
}

export async function loadAsDataURL(url: string, mimeType?: string): Promise<string> {
  return readResponseAsDataURL(await getOKResponse(url, mimeType));
}

export interface LoadedImage {
  dataURL: string;
  /** Whether it is the page's own. Others are not for its scripts to read. */
  isOwn: boolean;
}

/** Loads an image from wherever it is. */
export async function loadImageData(url: string): Promise<LoadedImage> {
  // Frames without an address of their own have a "null" origin in their location.
  const { origin } = self;
  if (parseURL(url).origin !== origin) {
    return { dataURL: await bgFetch({ url, responseType: 'data-url', origin }), isOwn: false };
  }
  const response = await getOKResponse(url);
  const finalURL = parseURL(response.url);
  const isOwn = finalURL.origin === origin;
  if (!isOwn && shouldIgnoreCors(finalURL)) {
    throw new Error(`Redirected to a refused address from ${url}`);
  }
  return { dataURL: await readResponseAsDataURL(response), isOwn };
}

interface PendingRequest {
  resolve: (data: string) => void;
  reject: (error: Error) => void;
}

const pendingRequests = new Map<string, PendingRequest>();

/** Another copy of this script may be waiting for answers in the same frame. */
const idPrefix = crypto.getRandomValues(new Uint32Array(2)).join('-');
let requestCount = 0;

/** Loads through the background, which can ask other origins. */
export async function bgFetch(data: FetchRequestData): Promise<string> {
  const url = parseURL(data.url);
  if (url.origin !== data.origin && shouldIgnoreCors(url)) {
    throw new Error('Cross-origin limit reached');
  }
  const id = `${idPrefix}-${requestCount++}`;
  const answer = new Promise<string>((resolve, reject) => {
    pendingRequests.set(id, { resolve, reject });
  });
  browser.runtime.onMessage.addListener(onMessage);
  const message: MessageCStoBG = { type: MessageTypeCStoBG.FETCH, id, data };
  const send = (): Promise<unknown> => browser.runtime.sendMessage(message);
  try {
    // Android ends the extension's process when it likes. The next message starts it again.
    await send().catch(send);
  } catch (error) {
    pendingRequests.delete(id);
    throw error;
  }
  return answer;
}

function onMessage(message: MessageBGtoCS): void {
  if (message.type === MessageTypeBGtoCS.FETCH_RESPONSE) settleRequest(message);
}

function settleRequest({ id, data, error }: FetchResponseMessage): void {
  const request = pendingRequests.get(id);
  if (!request) return;
  pendingRequests.delete(id);
  if (error === undefined) request.resolve(data);
  else request.reject(new Error(error));
}

/** More of them at once would keep the page's own images from loading. */
const INCOMPLETE_DOC_LOADING_IMAGE_LIMIT = 256;

let loadingImagesCount = 0;

/** With the page's rights, its own policy decides which images load; otherwise ours does. */
export function loadImage(url: string, { withPageRights = false } = {}): Promise<HTMLImageElement> {
  return new Promise((resolve, reject) => {
    const image = new Image();
    image.addEventListener('load', () => resolve(image), { once: true });
    image.addEventListener('error', () => reject(new Error(`Unable to load image ${url}`)), {
      once: true,
    });
    const target = withPageRights ? getPageObject(image) : image;
    const start = (): void => {
      target.src = url;
    };
    loadingImagesCount++;
    if (loadingImagesCount <= INCOMPLETE_DOC_LOADING_IMAGE_LIMIT) start();
    else addReadyStateCompleteListener(start);
  });
}

/** Null for what the browser decodes only in an image element, SVG for one. */
export async function tryCreateImageBitmap(blob: Blob): Promise<ImageBitmap | null> {
  try {
    return await createImageBitmap(blob);
  } catch {
    return null;
  }
}

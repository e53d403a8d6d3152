const EXTENSION_PROTOCOL = 'moz-extension://';

/**
 * Fetches a style sheet or an image, from the browser's cache if it is there at all. Credentials go
 * along only to addresses under `origin`, the asking page's own, and to none that these lead to.
 */
export async function getOKResponse(
  url: string,
  mimeType?: string,
  origin?: string,
  options: RequestInit = {},
): Promise<Response> {
  const isOwnResource = origin !== undefined && url.startsWith(`${origin}/`);
  const request: RequestInit = { cache: 'force-cache', referrer: origin, ...options };
  let response = isOwnResource ? await fetch(url, { ...request, redirect: 'manual' }) : null;
  // The browser takes every site for the extension's own and would send the cookies of each.
  if (!response || response.type === 'opaqueredirect') {
    response = await fetch(url, { ...request, credentials: 'omit' });
  }

  // Gecko names no type for the files of an extension.
  const isPackagedSheet = url.startsWith(EXTENSION_PROTOCOL) && url.endsWith('.css');
  if (isPackagedSheet && mimeType === 'text/css') return response;

  if (mimeType && !isOfType(response, mimeType)) {
    throw new Error(`Mime type mismatch when loading ${url}`);
  }
  if (!response.ok) {
    throw new Error(`Unable to load ${url} ${response.status} ${response.statusText}`);
  }
  return response;
}

function isOfType(response: Response, mimeType: string): boolean {
  const contentType = response.headers.get('Content-Type');
  return contentType === mimeType || Boolean(contentType?.startsWith(`${mimeType};`));
}

export async function readResponseAsDataURL(response: Response): Promise<string> {
  const blob = await response.blob();
  return new Promise((resolve, reject) => {
    const reader = new FileReader();
    reader.onload = () => resolve(reader.result as string);
    reader.onerror = () => reject(reader.error);
    reader.readAsDataURL(blob);
  });
}

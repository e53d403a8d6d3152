const parsedURLs = new Map<string, URL>();

let anchor: HTMLAnchorElement | null = null;

/** Parses an address as the document understands it. The result is shared: don't change it. */
export function parseURL(url: string, base: string | null = null): URL {
  const key = base ? `${url};${base}` : url;
  const cached = parsedURLs.get(key);
  if (cached) return cached;
  const parsed = base ? new URL(url, resolveInDocument(base)) : new URL(resolveInDocument(url));
  parsedURLs.set(key, parsed);
  return parsed;
}

export function clearURLCache(): void {
  parsedURLs.clear();
}

function resolveInDocument(url: string): string {
  anchor ??= document.createElement('a');
  anchor.href = url;
  return anchor.href;
}

export function getAbsoluteURL(base: string, relative: string): string {
  // Style sheets can escape the colon.
  if (/^data\\?:/.test(relative)) return relative;
  if (relative.startsWith('//')) return `${location.protocol}${relative}`;
  return parseURL(relative, parseURL(base).href).href;
}

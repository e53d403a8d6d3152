/** Parses an address as the document understands it. */
export function parseURL(url: string): URL {
  return new URL(url, document.baseURI);
}

export function getAbsoluteURL(base: string, relative: string): string {
  // These can be long, and there is nothing to resolve.
  return relative.startsWith('data:') ? relative : new URL(relative, base).href;
}

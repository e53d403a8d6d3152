import { isOwnAddress, loadForPage, mayPageRead } from './load-resource.ts';
import type { PageRequest } from './load-resource.ts';
import { LimitedCacheStorage } from './resource-cache.ts';

export type FetchResultRecord =
  | { data: string; error?: undefined }
  | { data?: undefined; error: Error };

export interface FileLoader {
  /** Never rejects. `origin` must be that of the sender, not one that the message names. */
  get: (request: PageRequest) => Promise<FetchResultRecord>;
}

/** Loads style sheets and images for pages that can't read them, each once for all who ask. */
export function createFileLoader(): FileLoader {
  const sources = {
    'data-url': createSource(),
    'text': createSource(),
  };

  return {
    async get(request) {
      try {
        const source = sources[request.responseType];
        if (!source) throw new Error(`Unknown response type ${String(request.responseType)}`);
        if (!mayPageRead(request.url, request.origin)) {
          throw new Error(`Not allowed to load ${request.url}`);
        }
        return { data: await source(request) };
      } catch (error) {
        return { error: error instanceof Error ? error : new Error(String(error)) };
      }
    },
  };
}

function createSource(): (request: PageRequest) => Promise<string> {
  const cache = new LimitedCacheStorage();
  const running = new Map<string, Promise<string>>();

  async function load(key: string, request: PageRequest): Promise<string> {
    try {
      const data = await loadForPage(request);
      cache.set(key, data);
      return data;
    } finally {
      running.delete(key);
    }
  }

  return async (request) => {
    const key = getCacheKey(request);
    const cached = cache.get(key);
    if (cached !== undefined) return cached;
    const loading = running.get(key) ?? load(key, request);
    running.set(key, loading);
    return loading;
  };
}

/** What a site gives to its own pages, perhaps with the user's cookies, is not for other sites. */
function getCacheKey({ url, origin, isPrivate }: PageRequest): string {
  const owner = isOwnAddress(url, origin) ? 'own' : 'any';
  return `${owner} ${isPrivate ? 'private' : 'normal'} ${url}`;
}

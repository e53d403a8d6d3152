import { sendRequest } from '../../translation/service-request.ts';
import { CONFIG } from '../../translation/services.ts';

const TIMEOUT_MS = 15_000;

interface ModelListRequest {
  url: string;
  headers?: Record<string, string>;
}

/** What the reader is told when no list comes. */
export interface RequestFailureTexts {
  status: (status: number) => string;
  network: string;
  timeout: string;
}

/** Services that are not asked as OpenAI is. */
const REQUESTS: Record<string, (origin: string, key: string) => ModelListRequest> = {
  anthropic: (origin, key) => ({
    url: `${origin}/v1/models`,
    headers: { 'x-api-key': key, 'anthropic-version': '2023-06-01' },
  }),
  google_ai: (origin, key) => ({
    url: `${origin}/v1beta/models?key=${encodeURIComponent(key)}`,
  }),
};

export function describeBuiltInRequest(service: string, key: string): ModelListRequest {
  const address = CONFIG.TRANS_ENGINES[service]!.url_api;
  return (
    REQUESTS[service]?.(new URL(address).origin, key) ?? describeCompatibleRequest(address, key)
  );
}

/** For a service that speaks OpenAI's protocol; one of the reader's own may need no key. */
export function describeCompatibleRequest(chatAddress: string, key: string): ModelListRequest {
  return {
    url: `${chatAddress.replace(/(?:\/chat(?:\/completions)?)?\/?$/, '')}/models`,
    headers: key ? { Authorization: `Bearer ${key}` } : {},
  };
}

/** Gives the parsed answer. Fails with a text for the reader. */
export async function requestModelList(
  { url, headers }: ModelListRequest,
  texts: RequestFailureTexts,
): Promise<unknown> {
  const answer = await sendRequest({
    method: 'GET',
    url,
    headers: { Accept: 'application/json', ...headers },
    responseType: 'json',
    timeout: TIMEOUT_MS,
  });
  if (typeof answer === 'string') throw new Error(texts[answer]);
  const { status, response } = answer;
  if (status !== 200 || typeof response !== 'object' || !response) {
    throw new Error(texts.status(status));
  }
  return response;
}

/** The values of one field of the items, without empty ones; none when `items` is no list. */
export function readModelIds(items: unknown, field: 'id' | 'name' = 'id'): string[] {
  if (!Array.isArray(items)) return [];
  const values = items.map((item: Record<string, unknown> | null) => item?.[field]);
  return values.filter((value) => typeof value === 'string' && value !== '') as string[];
}

import { carriesCookies } from '../core/carries-cookies.ts';
import { safeRequest } from '../core/logged-request.ts';
import type {
  GmRequestDetails,
  GmRequestOptions,
  GmResponse,
} from '../core/userscript-interface.ts';
import type { TranslationErrorType } from './translation-error.ts';

/** Milliseconds that a language model may think. */
export const AI_REQUEST_TIMEOUT = 180_000;
export const TRADITIONAL_REQUEST_TIMEOUT = 30_000;

/** Why no answer came. */
type TransportFailure = 'network' | 'timeout';

/** What kind of failure a machine-translation service reports with a status. */
export function getFailureType(status: number): TranslationErrorType {
  if (status === 429) return 'rate_limit';
  return status === 400 || status === 413 ? 'content_error' : 'api_error';
}

/** Sends a request and gives its answer, whatever its status. */
export function sendRequest(options: GmRequestOptions): Promise<GmResponse | TransportFailure> {
  return waitForAnswer(options, GM_xmlhttpRequest);
}

/** The same, with the request and its outcome in the log. */
export function sendLoggedRequest(
  options: GmRequestOptions,
  traceId: string,
): Promise<GmResponse | TransportFailure> {
  return waitForAnswer(options, (details) => safeRequest(details, traceId));
}

function waitForAnswer(
  options: GmRequestOptions,
  send: (details: GmRequestDetails) => unknown,
): Promise<GmResponse | TransportFailure> {
  return new Promise((resolve) => {
    send({
      ...options,
      anonymous: !carriesCookies(options),
      onload: resolve,
      onerror: () => resolve('network'),
      ontimeout: () => resolve('timeout'),
    });
  });
}

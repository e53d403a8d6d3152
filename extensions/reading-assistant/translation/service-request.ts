import { safeRequest } from '../core/logged-request.ts';
import type { GmRequestOptions, GmResponse } from '../core/userscript-interface.ts';

/** Milliseconds that a language model may think. */
export const AI_REQUEST_TIMEOUT = 180_000;
export const TRADITIONAL_REQUEST_TIMEOUT = 30_000;

/** Why no answer came. */
export type TransportFailure = 'network' | 'timeout';

/** Sends a logged request and gives its answer, whatever its status. */
export function sendServiceRequest(
  options: GmRequestOptions,
  traceId?: string,
): Promise<GmResponse | TransportFailure> {
  return new Promise((resolve) => {
    safeRequest(
      {
        ...options,
        onload: resolve,
        onerror: () => resolve('network'),
        ontimeout: () => resolve('timeout'),
      },
      traceId,
    );
  });
}

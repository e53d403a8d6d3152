import { vi } from 'vitest';
import type { GmRequestDetails, GmResponse } from '../core/userscript-interface.ts';

/** "network" and "timeout" stand for requests without an answer. */
export type StubReply = { status?: number; body?: unknown } | 'network' | 'timeout';

/** Answers the cross-origin requests of a unit test and gives the list of them. */
export function stubRequests(answer: (details: GmRequestDetails) => StubReply): GmRequestDetails[] {
  const requests: GmRequestDetails[] = [];
  vi.stubGlobal('GM_xmlhttpRequest', (details: GmRequestDetails) => {
    requests.push(details);
    const reply = answer(details);
    queueMicrotask(() => {
      if (reply === 'network') details.onerror?.({} as GmResponse);
      else if (reply === 'timeout') (details.ontimeout ?? details.onerror)?.({} as GmResponse);
      else details.onload?.(toResponse(reply));
    });
  });
  return requests;
}

function toResponse({ status = 200, body }: { status?: number; body?: unknown }): GmResponse {
  const responseText = typeof body === 'string' ? body : JSON.stringify(body);
  return {
    status,
    statusText: 'Status text',
    responseText,
    responseHeaders: '',
    finalUrl: '',
    response: body,
    readyState: 4,
  };
}

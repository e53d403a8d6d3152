import {
  DEFAULT_TIMEOUT_MS,
  failedResponse,
  timedOutResponse,
  type BridgeMessage,
  type BridgeReport,
} from '../bridge-messages.ts';
import type { GmRequestDetails, GmResponse } from '../core/userscript-interface.ts';
import type { ValueStore } from './value-store.ts';

/**
 * How much later than its time-out an answer may arrive. None arrives any more once the extension
 * has been updated or removed.
 */
const GRACE_MS = 3000;

/** Gives the function that sends a request. */
export function connectToExtension(
  port: MessagePort,
  bridgeToken: string,
  values: Pick<ValueStore, 'refresh' | 'noteLoss'>,
): (details: GmRequestDetails) => void {
  const pendingRequests = new Map<number, GmRequestDetails>();
  let lastRequestId = 0;

  function finish(requestId: number, response: GmResponse): void {
    const details = pendingRequests.get(requestId);
    pendingRequests.delete(requestId);
    if (details) report(response, details);
  }

  port.addEventListener('message', ({ data }: MessageEvent<BridgeReport>) => {
    if (data.bridgeToken !== bridgeToken) return;
    switch (data.type) {
      case 'GM_xmlhttpRequest_response':
        finish(data.requestId, data.response);
        break;
      case 'fresh_values':
        values.refresh(data);
        break;
      case 'lost_write':
        values.noteLoss(data.key);
        break;
    }
  });
  port.start();

  window.addEventListener('pageshow', ({ persisted }) => {
    if (!persisted) return;
    // A reply that came while the page waited in the back-forward cache is lost. Those who hear of
    // it may ask again at once, so the list is a copy.
    const lostRequests = [...pendingRequests];
    for (const [requestId, { url }] of lostRequests) finish(requestId, failedResponse(url, null));
  });

  return ({ onload, onerror, ontimeout, ...details }) => {
    const requestId = ++lastRequestId;
    const message: BridgeMessage = { bridgeToken, type: 'GM_xmlhttpRequest', requestId, details };
    port.postMessage(message);
    const { url, timeout } = details;
    pendingRequests.set(requestId, { url, onload, onerror, ontimeout });
    const longestWait = (timeout || DEFAULT_TIMEOUT_MS) + GRACE_MS;
    setTimeout(() => finish(requestId, timedOutResponse(url)), longestWait);
  };
}

function report(response: GmResponse, { onload, onerror, ontimeout }: GmRequestDetails): void {
  if (response.status !== 0) onload?.(response);
  else if (response.statusText === 'timeout') (ontimeout ?? onerror)?.(response);
  else onerror?.(response);
}

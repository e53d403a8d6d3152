import {
  DEFAULT_TIMEOUT_MS,
  timedOutResponse,
  type BridgeMessage,
  type BridgeResponse,
} from '../bridge-messages.ts';
import type { GmRequestDetails, GmResponse } from '../core/userscript-interface.ts';

/**
 * How much later than its time-out an answer may arrive. None arrives any more once the extension
 * has been updated or removed.
 */
const GRACE_MS = 3000;

type DistributiveOmit<T, Key extends string> = T extends unknown ? Omit<T, Key> : never;
export type PostToExtension = (message: DistributiveOmit<BridgeMessage, 'bridgeToken'>) => void;

interface ExtensionPort {
  post: PostToExtension;
  request: (details: GmRequestDetails) => void;
}

export function connectToExtension(port: MessagePort, bridgeToken: string): ExtensionPort {
  const pendingRequests = new Map<number, GmRequestDetails>();
  let lastRequestId = 0;

  function finish(requestId: number, response: GmResponse): void {
    const details = pendingRequests.get(requestId);
    pendingRequests.delete(requestId);
    if (details) report(response, details);
  }

  port.addEventListener('message', ({ data }: MessageEvent<BridgeResponse>) => {
    if (data.bridgeToken === bridgeToken) finish(data.requestId, data.response);
  });
  port.start();

  const post: PostToExtension = (message) => port.postMessage({ ...message, bridgeToken });
  return {
    post,
    request({ onload, onerror, ontimeout, ...details }) {
      const requestId = ++lastRequestId;
      post({ type: 'GM_xmlhttpRequest', requestId, details });
      const { url, timeout } = details;
      pendingRequests.set(requestId, { url, onload, onerror, ontimeout });
      const longestWait = (timeout || DEFAULT_TIMEOUT_MS) + GRACE_MS;
      setTimeout(() => finish(requestId, timedOutResponse(url)), longestWait);
    },
  };
}

function report(response: GmResponse, { onload, onerror, ontimeout }: GmRequestDetails): void {
  if (response.status !== 0) onload?.(response);
  else if (response.statusText === 'timeout') (ontimeout ?? onerror)?.(response);
  else onerror?.(response);
}

import type { BridgeMessage, BridgeResponse, PortMessage } from '../bridge-messages.ts';
import type { GmRequestDetails, GmResponse } from '../core/userscript-interface.ts';

type DistributiveOmit<T, Key extends string> = T extends unknown ? Omit<T, Key> : never;
export type PostToExtension = (message: DistributiveOmit<BridgeMessage, 'bridgeToken'>) => void;

interface ExtensionPort {
  post: PostToExtension;
  request: (details: GmRequestDetails) => void;
}

export function connectToExtension(bridgeToken: string): ExtensionPort {
  const { port1: port, port2: extensionPort } = new MessageChannel();
  const portMessage: PortMessage = { bridgeToken };
  window.postMessage(portMessage, window.origin, [extensionPort]);

  const pendingRequests = new Map<number, GmRequestDetails>();
  let lastRequestId = 0;

  port.addEventListener('message', ({ data }: MessageEvent<BridgeResponse>) => {
    const details = pendingRequests.get(data.requestId);
    if (!details || data.bridgeToken !== bridgeToken) return;
    pendingRequests.delete(data.requestId);
    report(data.response, details);
  });
  port.start();

  const post: PostToExtension = (message) => port.postMessage({ ...message, bridgeToken });
  return {
    post,
    request({ onload, onerror, ontimeout, ...details }) {
      const requestId = ++lastRequestId;
      post({ type: 'GM_xmlhttpRequest', requestId, details });
      pendingRequests.set(requestId, { ...details, onload, onerror, ontimeout });
    },
  };
}

function report(response: GmResponse, { onload, onerror, ontimeout }: GmRequestDetails): void {
  if (response.status !== 0) onload?.(response);
  else if (response.statusText === 'timeout') (ontimeout ?? onerror)?.(response);
  else onerror?.(response);
}

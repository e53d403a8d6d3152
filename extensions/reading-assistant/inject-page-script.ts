/**
 * The content script: puts the page script with its interface into the page's own world and serves
 * it over a port that nobody else sees.
 */
import {
  failedResponse,
  type BridgeMessage,
  type BridgeResponse,
  type Handover,
  type RequestMessage,
} from './bridge-messages.ts';
import type { GmRequestOptions, GmResponse } from './core/userscript-interface.ts';

declare global {
  interface HTMLScriptElement {
    /** The element as the page's own scripts see it. */
    wrappedJSObject: HTMLScriptElement;
    yarrowen?: Handover;
  }
  /** Copies a value into another scope, so that scripts there may read it. */
  function cloneInto<T>(value: T, scope: Window): T;
}

const bridgeToken = drawToken();

injectPageScript().catch((error: unknown) => {
  console.error('[Yarrowen] Failed to inject translation script:', error);
});

function drawToken(): string {
  const bytes = crypto.getRandomValues(new Uint8Array(16));
  return Array.from(bytes, (byte) => byte.toString(16).padStart(2, '0')).join('');
}

/** Opens the page script's way to the extension and gives its end of it. */
function openPort(): MessagePort {
  const { port1: port, port2: pagePort } = new MessageChannel();
  port.addEventListener('message', ({ data }: MessageEvent<BridgeMessage>) => serve(data, port));
  port.start();
  return pagePort;
}

function serve(message: BridgeMessage, port: MessagePort): void {
  if (message.bridgeToken !== bridgeToken) return;
  switch (message.type) {
    case 'GM_setValue':
      browser.storage.local.set({ [message.key]: message.value }).catch(reportStorageFailure);
      break;
    case 'GM_deleteValue':
      browser.storage.local.remove(message.key).catch(reportStorageFailure);
      break;
    case 'GM_xmlhttpRequest':
      void answerRequest(message.requestId, message.details, port);
      break;
  }
}

function reportStorageFailure(error: unknown): void {
  console.error('[Yarrowen] Failed to store a value:', error);
}

async function answerRequest(
  requestId: number,
  details: GmRequestOptions,
  port: MessagePort,
): Promise<void> {
  const response = await sendToProxy(details);
  const answer: BridgeResponse = {
    bridgeToken,
    type: 'GM_xmlhttpRequest_response',
    requestId,
    response,
  };
  port.postMessage(answer);
}

async function sendToProxy(details: GmRequestOptions): Promise<GmResponse> {
  try {
    const message: RequestMessage = { type: 'GM_xmlhttpRequest', details };
    return await browser.runtime.sendMessage(message);
  } catch (error) {
    // The background is gone, as after an update of the extension.
    return failedResponse(details.url, error);
  }
}

async function injectPageScript(): Promise<void> {
  const [shim, pageScript, stored] = await Promise.all([
    readPackageFile('interface-shim.js'),
    readPackageFile('page-script.js'),
    browser.storage.local.get(),
  ]);
  const script = document.createElement('script');
  script.textContent = `(() => {'use strict';\n${shim}\n${pageScript}\n})();`;
  // The site can watch the document and read the text of this element, but none of its listeners
  // runs between these lines: what is secret is handed over beside the text and taken at once.
  const element = script.wrappedJSObject;
  const handover = cloneInto(createHandover(stored), window);
  element.yarrowen = Object.assign(handover, { port: openPort() });
  document.documentElement.append(script);
  script.remove();
  if (element.yarrowen) {
    delete element.yarrowen;
    throw new Error('The page does not allow inline scripts');
  }
}

async function readPackageFile(name: string): Promise<string> {
  const response = await fetch(browser.runtime.getURL(name));
  return response.text();
}

function createHandover(stored: Record<string, unknown>): Omit<Handover, 'port'> {
  const entries = Object.entries(stored).map(([key, value]) => [key, JSON.stringify(value)]);
  return {
    bridgeToken,
    storedValues: Object.fromEntries(entries),
    resources: {
      yIcon: browser.runtime.getURL('assets/icon.png'),
      santaHat: browser.runtime.getURL('assets/santa hat.png'),
    },
  };
}

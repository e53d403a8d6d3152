/**
 * The content script: puts the page script with its interface into the page's own world and serves
 * it over a port that nobody else sees.
 */
import icon from './assets/icon.png';
import santaHat from './assets/santa hat.png';
import {
  failedResponse,
  type BridgeMessage,
  type BridgeReport,
  type Handover,
  type RequestMessage,
} from './bridge-messages.ts';
import { hidePage, showPage } from './page-curtain.ts';
import type { GmRequestOptions, GmResponse } from './core/userscript-interface.ts';
import { followStoredValues, readStoredValues, storeValue } from './stored-values.ts';

declare global {
  interface HTMLScriptElement {
    /** The element as the page's own scripts see it. */
    wrappedJSObject: HTMLScriptElement;
    yarrowen?: Handover;
  }
  /** Copies a value into another scope, so that scripts there may read it and call its functions. */
  function cloneInto<T>(value: T, scope: Window, options: { cloneFunctions: true }): T;
}

const bridgeToken = drawToken();
// Comes first, so that no change is missed while the values are being read.
const port = openPort();
let isInjected = false;
let isLeft = false;

hidePage();
start();
// To a page in the back-forward cache the browser brings no answers, and scripts fail in it.
window.addEventListener('pagehide', () => {
  isLeft = true;
});
window.addEventListener('pageshow', ({ persisted }) => {
  isLeft = false;
  if (persisted && !isInjected) start();
});

function start(): void {
  injectPageScript().catch((error: unknown) => {
    showPage();
    console.error('[Yarrowen] Failed to inject translation script:', error);
  });
}

function drawToken(): string {
  const bytes = crypto.getRandomValues(new Uint8Array(16));
  return Array.from(bytes, (byte) => byte.toString(16).padStart(2, '0')).join('');
}

/** Opens the page script's way to the extension and gives its end of it. */
function openPort(): MessagePort {
  const { port1: port, port2: pagePort } = new MessageChannel();
  const report = (message: BridgeReport) => port.postMessage(message);
  const answer = async ({ requestId, details }: BridgeMessage) => {
    const response = await sendToProxy(details);
    report({ bridgeToken, type: 'GM_xmlhttpRequest_response', requestId, response });
  };
  port.addEventListener('message', ({ data }: MessageEvent<BridgeMessage>) => {
    if (data.bridgeToken === bridgeToken) void answer(data);
  });
  port.start();
  followStoredValues((values) => report({ bridgeToken, type: 'fresh_values', ...values }));
  return pagePort;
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
  const [shim, pageScript, storedValues] = await Promise.all([
    readPackageFile('interface-shim.js'),
    readPackageFile('page-script.js'),
    readStoredValues(),
  ]);
  if (isInjected || isLeft) return;
  isInjected = true;
  const script = document.createElement('script');
  script.textContent = `(() => {'use strict';\n${shim}\n${pageScript}\n})();`;
  // The site can watch the document and read the text of this element, but none of its listeners
  // runs between these lines: what is secret is handed over beside the text and taken at once.
  const element = script.wrappedJSObject;
  const handover = cloneInto(createHandover(storedValues), window, { cloneFunctions: true });
  element.yarrowen = Object.assign(handover, { port });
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

function createHandover(storedValues: Record<string, string>): Omit<Handover, 'port'> {
  return {
    bridgeToken,
    storedValues,
    storeValue,
    resources: { yIcon: icon, santaHat },
  };
}

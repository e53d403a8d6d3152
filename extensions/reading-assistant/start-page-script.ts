/**
 * The content script: starts the page script, which the browser has put into the page's own world,
 * and serves it over a port that nobody else sees.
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
import type { GmRequestOptions, GmResponse } from './core/userscript-interface.ts';
import { hidePage, showPage } from './page-curtain.ts';
import { waitForPageScript } from './page-script-offer.ts';
import { followStoredValues, readStoredValues, storeValue } from './stored-values.ts';

declare global {
  /** Copies a value into another scope, so that scripts there may read it and call its functions. */
  function cloneInto<T>(value: T, scope: Window, options: { cloneFunctions: true }): T;
}

const pageScript = waitForPageScript();
const bridgeToken = drawToken();
const { port1: port, port2: pagePort } = new MessageChannel();
const report = (message: BridgeReport) => port.postMessage(message);
// Comes first, so that no change is missed while the values are being read.
const requestValues = followStoredValues((values) =>
  report({ bridgeToken, type: 'fresh_values', ...values }),
);
let isStarted = false;
let isLeft = false;

// Feeds, drawings and the like have no place for the assistant.
if (document.contentType === 'text/html') accompanyPage();

function accompanyPage(): void {
  hidePage();
  answerRequests();
  start();
  // To a page in the back-forward cache the browser brings no answers, and scripts fail in it.
  window.addEventListener('pagehide', () => {
    isLeft = true;
  });
  window.addEventListener('pageshow', ({ persisted }) => {
    isLeft = false;
    if (persisted && !isStarted) start();
  });
}

function start(): void {
  startPageScript().catch((error: unknown) => {
    showPage();
    console.error('[Yarrowen] Failed to inject translation script:', error);
  });
}

function drawToken(): string {
  const bytes = crypto.getRandomValues(new Uint8Array(16));
  return Array.from(bytes, (byte) => byte.toString(16).padStart(2, '0')).join('');
}

function answerRequests(): void {
  const answer = async ({ requestId, details }: BridgeMessage) => {
    const response = await sendToProxy(details);
    report({ bridgeToken, type: 'GM_xmlhttpRequest_response', requestId, response });
  };
  port.addEventListener('message', ({ data }: MessageEvent<BridgeMessage>) => {
    if (data.bridgeToken === bridgeToken) void answer(data);
  });
  port.start();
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

async function startPageScript(): Promise<void> {
  const [run, storedValues] = await Promise.all([pageScript, readStoredValues()]);
  if (isStarted || isLeft) return;
  isStarted = true;
  const handover = cloneInto(createHandover(storedValues), window, { cloneFunctions: true });
  run(Object.assign(handover, { port: pagePort }));
}

function createHandover(storedValues: Record<string, string>): Omit<Handover, 'port'> {
  return {
    bridgeToken,
    storedValues,
    storeValue: (key, text) =>
      storeValue(key, text, () => report({ bridgeToken, type: 'lost_write', key })),
    requestValues,
    resources: { yIcon: icon, santaHat },
    isIncognito: browser.extension.inIncognitoContext === true,
  };
}

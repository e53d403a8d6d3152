// Runs in the page's own world, the only one that sees what the page's scripts do to its styles. It
// sleeps until the content script wakes it; from then on members of the page's interfaces tell of
// changes by events. Any script can send the same events: they are hints to look, and no more.
import { findShadowHosts } from '../../dom/shadow-hosts.ts';
import { getAdopters, recordAdoptedSheets, watchAdoptedLists } from './adopted-lists.ts';
import {
  type BlobURLCheckDetail,
  type CustomElementTagDetail,
  GALLERY_TAG,
  PageEvent,
  type ProxyOptions,
} from '../marks.ts';
import { keepGivenText, keepWholeText, takeGivenTexts } from './given-texts.ts';
import { isOwnSheet } from '../sheets/own-sheets.ts';
import { watchDeclarations, watchSheetMedia } from './object-model-changes.ts';
import { hideFromStyleSheetList } from './style-sheet-list.ts';
import { wrapMember } from './wrapped-member.ts';

/** Those of the latest start; none while the proxy sleeps. */
let options: ProxyOptions | null = null;
let areMembersWrapped = false;
let activity = new AbortController();

const ruleMethods = ['addRule', 'insertRule', 'deleteRule', 'removeRule', 'replaceSync'] as const;

// Some pages show nothing until all their elements are defined. This one is not for the page to define.
if (!customElements.get(GALLERY_TAG)) {
  customElements.define(
    GALLERY_TAG,
    class extends HTMLElement {
      // They would open its closed shadow tree to the page.
      static disabledFeatures = ['internals'];
    },
  );
}

// Scripts that read all sheets would fail on ours, whose rules the browser keeps from the page.
hideFromStyleSheetList((sheet) => options?.enableStyleSheetsProxy !== false && isOwnSheet(sheet));
watchDeclarations(reportDeclaration);
watchRules();
listen();
// A page that writes itself anew drops every listener, ours too.
new MutationObserver(listen).observe(document, { childList: true });

function listen(): void {
  document.addEventListener(PageEvent.startProxy, onStart);
  document.addEventListener(PageEvent.findShadowHosts, onShadowHostsRequest);
}

function onStart(event: Event): void {
  // After an update of the extension there are two of these scripts. The first serves both.
  event.stopImmediatePropagation();
  const { detail } = event as CustomEvent<unknown>;
  start(typeof detail === 'string' ? (JSON.parse(detail) as Partial<ProxyOptions>) : {});
}

function onShadowHostsRequest(event: Event): void {
  event.stopImmediatePropagation();
  const { detail: root } = event as CustomEvent<unknown>;
  if (!(root instanceof Element || root instanceof Document || root instanceof ShadowRoot)) return;
  const detail = findShadowHosts(root);
  document.dispatchEvent(new CustomEvent(PageEvent.shadowHostsFound, { detail }));
}

function start({
  enableStyleSheetsProxy = true,
  enableCustomElementRegistryProxy = true,
}: Partial<ProxyOptions>): void {
  options = { enableStyleSheetsProxy, enableCustomElementRegistryProxy };
  activity.abort();
  activity = new AbortController();
  const { signal } = activity;
  document.addEventListener(PageEvent.cleanUp, stop, { signal });
  document.addEventListener(PageEvent.disableConflictingPlugins, disablePlugins, { signal });
  document.addEventListener(PageEvent.takeGivenTexts, onTextsRequest, { signal });
  document.addEventListener(PageEvent.addUndefinedResolver, onDefinitionRequest, { signal });
  document.addEventListener(PageEvent.blobURLCheckRequest, onBlobCheckRequest, { signal });
  if (!areMembersWrapped) wrapMembers();
  areMembersWrapped = true;
  recordAdoptedSheets(document);
  for (const { shadowRoot } of findShadowHosts(document)) recordAdoptedSheets(shadowRoot);
  send(document, PageEvent.inlineScriptsAllowed);
}

/** The wrapped members stay, and do what the browser's own do. */
function stop(): void {
  options = null;
  activity.abort();
}

function send(target: Node, type: string, init: CustomEventInit = {}): void {
  if (options) target.dispatchEvent(new CustomEvent(type, init));
}

/** Many pages write their rules before there is a theme. */
function watchRules(): void {
  for (const name of ruleMethods) {
    wrapMember(CSSStyleSheet.prototype, name, 'value', (sheet, callNative, args) => {
      const result = callNative(...args);
      if (name === 'replaceSync') keepWholeText(sheet, args[0]);
      else keepGivenText(sheet, args[0]);
      reportSheet(sheet);
      return result;
    });
  }
  wrapMember(CSSStyleSheet.prototype, 'replace', 'value', (sheet, callNative, args) => {
    const replacement = callNative(...args) as Promise<CSSStyleSheet>;
    keepWholeText(sheet, args[0]);
    // The page hears of a failure itself.
    replacement.then(reportSheet, () => {});
    return replacement;
  });
}

function wrapMembers(): void {
  wrapMember<StyleSheet>(StyleSheet.prototype, 'disabled', 'set', (sheet, setNative, [value]) => {
    setNative(value);
    if (sheet instanceof CSSStyleSheet) reportSheet(sheet);
  });
  wrapMember(HTMLStyleElement.prototype, 'disabled', 'set', ({ sheet }, setNative, [value]) => {
    setNative(value);
    if (sheet) reportSheet(sheet);
  });
  for (const name of ['insertRule', 'deleteRule'] as const) {
    wrapMember(
      CSSGroupingRule.prototype,
      name,
      'value',
      ({ parentStyleSheet }, callNative, args) => {
        const result = callNative(...args);
        if (parentStyleSheet) reportSheet(parentStyleSheet);
        return result;
      },
    );
  }
  watchSheetMedia(reportSheet);
  watchAdoptedLists((adopter) => {
    if (options && recordAdoptedSheets(adopter)) send(adopter, PageEvent.adoptedStyleSheetsChange);
  });

  wrapMember(Element.prototype, 'attachShadow', 'value', (host, callNative, args) => {
    send(host, PageEvent.shadowDomAttaching, { bubbles: true });
    return callNative(...args);
  });
  wrapMember(CustomElementRegistry.prototype, 'define', 'value', (_registry, callNative, args) => {
    if (options?.enableCustomElementRegistryProxy) void reportDefinition(String(args[0]));
    callNative(...args);
  });
}

/** The sheets that were reported in the running task: pages insert thousands of rules in a row. */
const reportedSheets = new Set<CSSStyleSheet>();

function reportSheet(sheet: CSSStyleSheet): void {
  if (!options || reportedSheets.has(sheet) || isOwnSheet(sheet)) return;
  if (reportedSheets.size === 0) queueMicrotask(() => reportedSheets.clear());
  reportedSheets.add(sheet);
  if (sheet.ownerNode) send(sheet.ownerNode, PageEvent.updateSheet);
  for (const adopter of getAdopters(sheet)) {
    if (adopter.isConnected) send(adopter, PageEvent.adoptedStyleSheetChange);
  }
}

function reportDeclaration(declaration: CSSStyleDeclaration): void {
  const sheet = options && declaration.parentRule?.parentStyleSheet;
  if (!sheet) return;
  for (const adopter of getAdopters(sheet)) send(adopter, PageEvent.adoptedStyleDeclarationChange);
  if (sheet.ownerNode) reportInTime(sheet);
}

/** Some pages move things by changing a rule in every frame, and each report costs a look at all rules. */
const REPORT_PAUSE_MS = 200;

/** Those reported a moment ago, and whether they have changed since. */
const restingSheets = new Map<CSSStyleSheet, boolean>();

function reportInTime(sheet: CSSStyleSheet): void {
  if (restingSheets.has(sheet)) {
    restingSheets.set(sheet, true);
    return;
  }
  restingSheets.set(sheet, false);
  reportSheet(sheet);
  setTimeout(() => {
    const hasChanged = restingSheets.get(sheet);
    restingSheets.delete(sheet);
    if (hasChanged) reportInTime(sheet);
  }, REPORT_PAUSE_MS);
}

function onTextsRequest(event: Event): void {
  const { detail: sheet } = event as CustomEvent<unknown>;
  if (!(sheet instanceof CSSStyleSheet)) return;
  send(document, PageEvent.givenTexts, { detail: takeGivenTexts(sheet) });
}

function onDefinitionRequest(event: Event): void {
  const { detail } = event as CustomEvent<Partial<CustomElementTagDetail> | null>;
  if (typeof detail?.tag === 'string') void reportDefinition(detail.tag);
}

async function reportDefinition(tag: string): Promise<void> {
  try {
    await customElements.whenDefined(tag);
  } catch {
    // No element can have such a name; a page that defines it hears of that from the browser.
    return;
  }
  const detail: CustomElementTagDetail = { tag };
  send(document, PageEvent.isDefined, { detail });
}

let blobCheck: Promise<boolean> | null = null;

function onBlobCheckRequest(): void {
  blobCheck ??= canShowBlobs();
  void blobCheck.then((blobURLAllowed) => {
    const detail: BlobURLCheckDetail = { blobURLAllowed };
    send(document, PageEvent.blobURLCheckResponse, { detail });
  });
}

const pixel =
  '<svg xmlns="http://www.w3.org/2000/svg" width="1" height="1">' +
  '<rect width="1" height="1" fill="transparent"/></svg>';

function canShowBlobs(): Promise<boolean> {
  return new Promise((resolve) => {
    const image = new Image();
    image.addEventListener('load', () => resolve(true));
    image.addEventListener('error', () => resolve(false));
    image.src = URL.createObjectURL(new Blob([pixel], { type: 'image/svg+xml' }));
  });
}

/** Many sites have a dark mode from a plug-in, which would add to ours. */
function disablePlugins(): void {
  const { WPDarkMode: plugin } = window as { WPDarkMode?: { deactivate?: unknown } };
  if (typeof plugin?.deactivate === 'function') plugin.deactivate();
}

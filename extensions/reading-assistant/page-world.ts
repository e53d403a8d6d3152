/**
 * The page script with its interface, as the extension has it. The browser compiles this file once for
 * many pages. It runs it at the same time as the content script, before any script of the site could
 * hear the event or send one like it.
 */
import { PAGE_SCRIPT_EVENT, PAGE_SCRIPT_REQUEST, type StartPageScript } from './bridge-messages.ts';
import { connect } from './interface-shim.ts';

const start: StartPageScript = (handover) => {
  connect(handover);
  // Reads stored values as soon as it is there.
  void import('./page-script.ts');
};

/** Says whether the content script has taken it. */
function offerPageScript(): boolean {
  const event = new CustomEvent(PAGE_SCRIPT_EVENT, { detail: start, cancelable: true });
  return !document.dispatchEvent(event);
}

if (!offerPageScript()) {
  document.addEventListener(PAGE_SCRIPT_REQUEST, offerPageScript, { once: true });
}

// Stands in for the page script: puts its interface on the window and does nothing else.
import {
  PAGE_SCRIPT_EVENT,
  type StartPageScript,
} from '../../extensions/reading-assistant/bridge-messages.ts';
import * as userscriptInterface from '../../extensions/reading-assistant/interface-shim.ts';

const start: StartPageScript = (handover) => {
  userscriptInterface.connect(handover);
  Object.assign(window, userscriptInterface);
};

document.dispatchEvent(new CustomEvent(PAGE_SCRIPT_EVENT, { detail: start }));

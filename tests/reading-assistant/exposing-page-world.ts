// Stands in for the page script: puts its interface on the window and does nothing else.
import * as userscriptInterface from '../../extensions/reading-assistant/interface-shim.ts';
import { offerPageScript } from '../../extensions/reading-assistant/page-script-offer.ts';

offerPageScript((handover) => {
  userscriptInterface.connect(handover);
  Object.assign(window, userscriptInterface);
});

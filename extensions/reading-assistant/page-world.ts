/**
 * The page script with its interface, as the extension has it. The browser compiles this file once for
 * many pages.
 */
import { connect } from './interface-shim.ts';
import { offerPageScript } from './page-script-offer.ts';

offerPageScript((handover) => {
  connect(handover);
  // Reads stored values as soon as it is there.
  void import('./page-script.ts');
});

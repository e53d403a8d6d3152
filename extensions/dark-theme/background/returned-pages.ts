import { canInjectScript } from '../shared/page-eligibility.ts';

/**
 * A page that waits behind Back and Forward while the extension is updated comes back with a content
 * script of the old copy, which hears nothing any more. It needs a new one.
 */
export function followReturnedPages(injectScript: (tabId: number) => Promise<void>): void {
  browser.tabs.onUpdated.addListener((tabId, { status }, { url = '' }) => {
    if (status === 'complete' && canInjectScript(url)) void reviveScript(tabId, injectScript);
  });
}

async function reviveScript(
  tabId: number,
  injectScript: (tabId: number) => Promise<void>,
): Promise<void> {
  try {
    // Scripts leave alone what is not addressed to them; the browser says whether there is any.
    await browser.tabs.sendMessage(tabId, {}, { frameId: 0 });
  } catch {
    await injectScript(tabId);
  }
}

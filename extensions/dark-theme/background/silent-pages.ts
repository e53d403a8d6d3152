import { canInjectScript } from '../shared/page-eligibility.ts';
import type { FrameRegistry } from './frame-registry.ts';

type InjectScript = (tabId: number) => Promise<void>;

/**
 * A page that waits behind Back and Forward while the extension is updated comes back with a content
 * script of the old copy, which hears nothing any more. It needs a new one. From other pages the
 * browser keeps extensions away, and what is known of their tab is about the page before.
 */
export function followSilentPages(registry: FrameRegistry, injectScript: InjectScript): void {
  browser.tabs.onUpdated.addListener((tabId, { status }, { url = '' }) => {
    if (status === 'complete') void reviveScript(tabId, url, registry, injectScript);
  });
}

async function reviveScript(
  tabId: number,
  url: string,
  registry: FrameRegistry,
  injectScript: InjectScript,
): Promise<void> {
  const knownFrame = registry.getFrame({ tabId, frameId: 0 });
  try {
    // Scripts leave alone what is not addressed to them; the browser says whether there is any.
    await browser.tabs.sendMessage(tabId, {}, { frameId: 0 });
  } catch {
    if (knownFrame) registry.removeScript(knownFrame.scriptId);
    if (canInjectScript(url)) await injectScript(tabId);
  }
}

// What shows themes is much larger than the script that runs everywhere, so frames do without it while
// there are no themes. While there are, the browser itself brings it at the start of each document:
// only then is a theme there before the first picture. Frames that this misses get it from here.
import { Automation } from './automation.ts';
import type { FrameAddress } from './frame-registry.ts';
import { createTurns } from './turns.ts';
import { UserStorage } from './user-storage.ts';

const scripts = [
  { world: 'MAIN', file: '/inject/dynamic-theme/page-world/page-proxy.js' },
  { world: 'ISOLATED', file: '/inject/theming.js' },
] as const;

const takeTurn = createTurns();

/** Has the browser bring the scripts, or stop doing so, as the settings are now. */
export async function registerThemingScripts(): Promise<void> {
  const { enabledByDefault, enabledFor } = UserStorage.settings;
  const areWanted =
    Automation.isExtensionSwitchedOn() && (enabledByDefault || enabledFor.length > 0);
  try {
    await takeTurn(() => setRegistration(areWanted));
  } catch (error) {
    console.error('Themes come later than they could', error);
  }
}

/**
 * For all sites or none: one without a theme can still stand in a frame of a page that has one, and
 * would show a light picture there first.
 */
async function setRegistration(areWanted: boolean): Promise<void> {
  const { scripting } = browser;
  const areRegistered = (await scripting.getRegisteredContentScripts()).length > 0;
  if (areWanted === areRegistered) return;
  if (!areWanted) {
    await scripting.unregisterContentScripts();
    return;
  }
  await scripting.registerContentScripts(
    scripts.map(({ world, file }) => ({
      id: file,
      js: [file],
      world,
      matches: ['<all_urls>'],
      allFrames: true,
      matchOriginAsFallback: true,
      runAt: 'document_start',
      // In force before the first page of the next session, which doesn't wait for the background.
      persistAcrossSessions: true,
    })),
  );
}

/** Unlike the older interface, this one also reaches frames without an address or an origin. */
export async function injectThemingScripts({ tabId, frameId }: FrameAddress): Promise<void> {
  try {
    for (const { world, file } of scripts) {
      await browser.scripting.executeScript({
        target: { tabId, frameIds: [frameId] },
        files: [file],
        injectImmediately: true,
        world,
      });
    }
  } catch {
    // The frame has gone meanwhile.
  }
}

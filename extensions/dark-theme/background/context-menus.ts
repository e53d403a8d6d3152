import { createTurns } from './turns.ts';

const TOP_ENTRY = 'Noctilumen-top';

/** The ids are the names of the commands that the entries run. */
const commandEntries = [
  { id: 'toggle', message: 'toggle_extension', fallback: 'Toggle everywhere' },
  { id: 'addSite', message: 'toggle_current_site', fallback: 'Toggle for current site' },
  { id: 'switchEngine', message: 'theme_generation_mode', fallback: 'Switch engine' },
];

type CommandListener = (command: string, frameURL?: string) => void;
type EntryProperties = Parameters<typeof browser.contextMenus.create>[0];

/** Offers the keyboard commands in the menu of pages, which Android's browsers don't have. */
export class ContextMenus {
  static #isRegistered = false;
  /** Who switches the menu on and off at once would otherwise remove it before it is there. */
  static readonly #takeTurn = createTurns();

  static init(onCommand: CommandListener): void {
    browser.contextMenus?.onClicked.addListener(({ menuItemId, frameUrl, pageUrl }) => {
      onCommand(String(menuItemId), frameUrl ?? pageUrl);
    });
    browser.permissions?.onRemoved.addListener(({ permissions = [] }) => {
      const removed: string[] = permissions;
      if (removed.includes('contextMenus')) ContextMenus.#isRegistered = false;
    });
  }

  static registerContextMenus(): Promise<void> {
    return ContextMenus.#takeTurn(() => ContextMenus.#register());
  }

  static removeContextMenus(): Promise<void> {
    return ContextMenus.#takeTurn(() => ContextMenus.#remove());
  }

  static async #register(): Promise<void> {
    if (ContextMenus.#isRegistered || !(await isPermitted())) return;
    await ContextMenus.#remove();
    try {
      await createEntry({ id: TOP_ENTRY, title: 'Noctilumen' });
    } catch (error) {
      console.error('Could not add to the context menu', error);
      return;
    }
    for (const { id, message, fallback } of commandEntries) {
      const title = browser.i18n.getMessage(message) || fallback;
      browser.contextMenus.create({ id, parentId: TOP_ENTRY, title });
    }
    ContextMenus.#isRegistered = true;
  }

  static async #remove(): Promise<void> {
    await browser.contextMenus?.removeAll();
    ContextMenus.#isRegistered = false;
  }
}

async function isPermitted(): Promise<boolean> {
  if (!browser.contextMenus) return false;
  try {
    return await browser.permissions.contains({ permissions: ['contextMenus'] });
  } catch {
    // Browsers without the service don't know its permission either.
    return false;
  }
}

function createEntry(properties: EntryProperties): Promise<void> {
  return new Promise((resolve, reject) => {
    browser.contextMenus.create(properties, () => {
      const error = browser.runtime.lastError;
      if (error) reject(new Error(error.message));
      else resolve();
    });
  });
}

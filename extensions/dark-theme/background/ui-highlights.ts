/*
 * Keeps the ids of dismissed hints in local storage and offers those proposed hints that are not
 * among them.
 */
import { readLocalStorage, writeLocalStorage } from './extension-storage.ts';

const HIDDEN_HIGHLIGHTS_KEY = 'ui-hidden-highlights';

const proposedHighlights = ['anniversary'];

/** Hints in the popup that show until the user has dismissed them. */
export class UIHighlights {
  static async getHighlightsToShow(): Promise<string[]> {
    const hidden = await readHiddenHighlights();
    return proposedHighlights.filter((id) => !hidden.includes(id));
  }

  static async hideHighlights(ids: string[]): Promise<void> {
    // The write replaces the whole list, so the ids hidden earlier have to go in again; the set
    // drops duplicates.
    const hidden = new Set([...(await readHiddenHighlights()), ...ids]);
    await writeLocalStorage({ [HIDDEN_HIGHLIGHTS_KEY]: [...hidden] });
  }
}

async function readHiddenHighlights(): Promise<unknown[]> {
  const { [HIDDEN_HIGHLIGHTS_KEY]: ids } = await readLocalStorage({ [HIDDEN_HIGHLIGHTS_KEY]: [] });
  // A stored value that is no array counts as nothing hidden.
  return Array.isArray(ids) ? ids : [];
}

import { KeyBlacklistManager } from './api-keys.ts';
import { mayOneTextBeToBlame, TranslationError } from './translation-error.ts';

/** More than one text can bring about, however often its batch is halved. */
const MOST_FAILURES = 12;

let failures = 0;

/** To be called when the reader may have mended what was wrong, such as an unpaid bill. */
export function giveNewChance(): void {
  failures = 0;
  KeyBlacklistManager.reviveDeadKeys();
}

/**
 * Gives what a batch's translation gives. When one after the other fails, as when the model is gone,
 * the texts are not to blame: then the failure is fatal, and the service is not asked text by text.
 */
export async function noticeStreak<Result>(translation: Promise<Result>): Promise<Result> {
  try {
    const result = await translation;
    failures = 0;
    return result;
  } catch (error) {
    if (!mayOneTextBeToBlame(error) || ++failures <= MOST_FAILURES) throw error;
    const message = error instanceof Error ? error.message : String(error);
    throw new TranslationError(message, { type: 'fatal_error', cause: error });
  }
}

/*
 * Sends messages to the rest of the extension and turns replies and errors alike into a result, so
 * callers can act on it without catching anything.
 */
import { generateUID } from '../shared/generate-uid.ts';
import type { MessageCStoBG, MessageCStoUI } from '../shared/messages.ts';

/** Names this copy of the content script; the background addresses its answers to it. */
export const scriptId = generateUID();

export type SendingResult = 'sent' | 'unsupported-sender' | 'extension-gone' | 'failed';

export async function sendMessage(message: MessageCStoBG | MessageCStoUI): Promise<SendingResult> {
  try {
    const reply: unknown = await browser.runtime.sendMessage(message);
    // Any other reply, even none, counts as sent.
    return reply === 'unsupportedSender' ? 'unsupported-sender' : 'sent';
  } catch (error) {
    // Compared by its exact text; an error worded otherwise ends as 'failed'.
    if (error instanceof Error && error.message === 'Extension context invalidated.') {
      console.log('Noctilumen: instance of old CS detected, cleaning up.');
      return 'extension-gone';
    }
    console.log('Noctilumen: unexpected error during message passing.');
    return 'failed';
  }
}

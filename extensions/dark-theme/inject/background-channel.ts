import type { MessageCStoBG, MessageCStoUI } from '../shared/messages.ts';

/** Gives a random identifier that no other copy of this script, in any page, will draw. */
export function generateUID(): string {
  // Pages served over plain HTTP lack the first way.
  if (typeof crypto.randomUUID === 'function') return crypto.randomUUID().replaceAll('-', '');
  return Array.from(crypto.getRandomValues(new Uint8Array(16)), hexify).join('');
}

function hexify(byte: number): string {
  return byte.toString(16).padStart(2, '0');
}

/** Names this copy of the content script; the background addresses its answers to it. */
export const scriptId = generateUID();

export type SendingResult = 'sent' | 'unsupported-sender' | 'extension-gone' | 'failed';

export async function sendMessage(message: MessageCStoBG | MessageCStoUI): Promise<SendingResult> {
  try {
    const reply: unknown = await browser.runtime.sendMessage(message);
    return reply === 'unsupportedSender' ? 'unsupported-sender' : 'sent';
  } catch (error) {
    if (error instanceof Error && error.message === 'Extension context invalidated.') {
      console.log('Noctilumen: instance of old CS detected, cleaning up.');
      return 'extension-gone';
    }
    console.log('Noctilumen: unexpected error during message passing.');
    return 'failed';
  }
}

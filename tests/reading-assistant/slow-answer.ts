import { Readable } from 'node:stream';
import { setTimeout as sleep } from 'node:timers/promises';
import { answer } from '../harness/index.ts';

/** Has a page arrive in pieces, as over a slow network. */
export function answerSlowly(address: string, markup: string): void {
  answer(address, () => ({ body: Readable.from(sendInPieces(markup)) }));
}

async function* sendInPieces(markup: string): AsyncGenerator<string> {
  for (let start = 0; start < markup.length; start += 4000) {
    yield markup.slice(start, start + 4000);
    await sleep(50);
  }
}

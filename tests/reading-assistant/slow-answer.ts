import { Readable } from 'node:stream';
import { setTimeout as sleep } from 'node:timers/promises';
import { answer } from '../harness/index.ts';

const signal = '/assistant-is-there';

/**
 * Has a page arrive in pieces, as over a slow network, and calls `look` in it just before each frame
 * is painted. What follows the first tag of its head waits for the assistant, which a busy machine may
 * bring late.
 */
export function answerSlowly(address: string, markup: string, look: () => void): void {
  const startLength = markup.indexOf('<head>') + '<head>'.length;
  const script = `<script>(${String(watchFrames)})(${String(look)}, '${signal}')</script>`;
  const start = markup.slice(0, startLength) + script;
  const rest = markup.slice(startLength);
  const host = address.slice(0, address.indexOf('/'));
  answer(address, () => {
    const isWatched = new Promise<void>((resolve) =>
      answer(host + signal, () => {
        resolve();
        return {};
      }),
    );
    return { body: Readable.from(sendInPieces(start, isWatched, rest)) };
  });
}

function watchFrames(look: () => void, address: string): void {
  const waitForFrame = () => {
    requestAnimationFrame(waitForFrame);
    // Told of its first size after all that the page does for a frame.
    const observer = new ResizeObserver(() => {
      observer.disconnect();
      if (document.body) look();
    });
    observer.observe(document.documentElement);
  };
  const timer = setInterval(() => {
    if (!window.monthMap) return;
    clearInterval(timer);
    waitForFrame();
    void fetch(address);
  }, 10);
}

async function* sendInPieces(
  start: string,
  isWatched: Promise<void>,
  rest: string,
): AsyncGenerator<string> {
  yield start;
  await isWatched;
  for (let sent = 0; sent < rest.length; sent += 4000) {
    yield rest.slice(sent, sent + 4000);
    await sleep(50);
  }
}

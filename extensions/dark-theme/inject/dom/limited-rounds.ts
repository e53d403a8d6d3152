import type { Throttled } from '../../shared/throttle.ts';

/** Parsers and frameworks rarely change a page more often between two frames. */
const MAX_ROUNDS = 10;

/**
 * For what changes the page in answer to its changes: a page that answers in turn would never get to
 * draw a frame. Runs the first calls of a frame at once; the others wait for the next frame, together,
 * and so do all that follow until a frame passes without any.
 */
export function limitRounds(action: () => void): Throttled<[]> {
  let countedFrame = -1;
  let rounds = 0;
  let frameId: number | null = null;

  function onFrame(): void {
    frameId = null;
    countedFrame = getCurrentFrame();
    rounds = MAX_ROUNDS;
    action();
  }

  function limited(): void {
    if (frameId !== null) return;
    const frame = getCurrentFrame();
    if (frame !== countedFrame) rounds = 0;
    countedFrame = frame;
    rounds++;
    if (rounds > MAX_ROUNDS) frameId = requestAnimationFrame(onFrame);
    else action();
  }

  return Object.assign(limited, {
    cancel() {
      if (frameId !== null) cancelAnimationFrame(frameId);
      frameId = null;
    },
  });
}

let currentFrame = 0;
let isFrameCounted = false;

/** Gives a number that stays the same until the browser draws; frames are counted only while asked for. */
function getCurrentFrame(): number {
  if (!isFrameCounted) {
    isFrameCounted = true;
    requestAnimationFrame(() => {
      isFrameCounted = false;
      currentFrame++;
    });
  }
  return currentFrame;
}

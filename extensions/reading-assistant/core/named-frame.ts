/** Gives the innermost element around `part` that its id leads to: the site uses some ids twice. */
export function findNamedFrame(part: Element | null): Element | undefined {
  let frame = part?.closest('[id]');
  while (frame && document.getElementById(frame.id) !== frame) {
    frame = frame.parentElement?.closest('[id]');
  }
  return frame ?? undefined;
}

/**
 * What a page has to know when it is loaded again: phones drop tabs all day. It lies with the
 * page's step in the history of its tab, which the browser keeps, and which no other tab sees.
 */
const KEY = 'yarrowen';

let memory: Record<string, unknown> = history.state?.[KEY] ?? {};
let isWriting = false;

// Back from a footnote, the reader is at a step that knows nothing of what she did there.
addEventListener('popstate', write);

export function remember(name: string, value: unknown): void {
  memory = { ...memory, [name]: value };
  if (isWriting) return;
  isWriting = true;
  // The browser refuses too many changes at a time.
  queueMicrotask(write);
}

export function recall(name: string): unknown {
  return memory[name];
}

function write(): void {
  isWriting = false;
  const { state } = history;
  // Else it is the site's, and cannot hold more.
  if (state === null || typeof state === 'object') {
    history.replaceState({ ...state, [KEY]: memory }, '');
  }
}

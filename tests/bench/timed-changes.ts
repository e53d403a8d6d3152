// Runs in a themed page: changes it, and times the browser's work apart from the theme's.
interface Times {
  browser: number;
  theme: number;
}

export function addElements(): Promise<Times> {
  const row = document.createElement('div');
  row.className = 'card';
  const link = Object.assign(document.createElement('a'), { href: '#more', textContent: 'More' });
  for (const name of ['h2', 'p', 'b']) row.append(document.createElement(name));
  row.append(link);
  return timeChange(() => {
    const rows = Array.from({ length: 2000 }, () => row.cloneNode(true));
    document.querySelector('main')!.replaceChildren(...rows);
  });
}

export function insertRule(): Promise<Times> {
  const { sheet } = document.querySelector<HTMLStyleElement>('#large')!;
  return timeChange(() => sheet!.insertRule('.new { color: red }', sheet!.cssRules.length));
}

/** As a page does that keeps a list up to date without a look at what has changed. */
export async function redrawRows(style: string): Promise<void> {
  const row = document.createElement('div');
  if (style) row.style.cssText = style;
  row.append('Row ', document.createElement('b'));
  for (let frame = 0; frame < 60; frame++) {
    const rows = Array.from({ length: 300 }, () => row.cloneNode(true));
    document.querySelector('main')!.replaceChildren(...rows);
    await nextFrame();
  }
}

async function timeChange(change: () => unknown): Promise<Times> {
  // The theme follows in microtasks or, after long work, in the frame: between these two callbacks.
  const frameStart = nextFrame();
  const browser = time(() => [change(), flushStyles()]);
  const start = performance.now();
  for (let i = 0; i < 5; i++) await Promise.resolve();
  const inMicrotasks = performance.now() - start;
  const inFrame = (await nextFrame()) - (await frameStart);
  return { browser, theme: inMicrotasks + inFrame + time(flushStyles) };
}

function time(action: () => unknown): number {
  const start = performance.now();
  action();
  return performance.now() - start;
}

function flushStyles(): number {
  return document.body.offsetHeight;
}

function nextFrame(): Promise<number> {
  return new Promise((resolve) => {
    requestAnimationFrame(() => resolve(performance.now()));
  });
}

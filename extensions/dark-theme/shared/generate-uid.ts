/** Gives a random identifier that nobody else, in any page, will draw. */
export function generateUID(): string {
  // Pages served over plain HTTP lack the first way.
  if (typeof crypto.randomUUID === 'function') return crypto.randomUUID().replaceAll('-', '');
  return Array.from(crypto.getRandomValues(new Uint8Array(16)), hexify).join('');
}

function hexify(byte: number): string {
  return byte.toString(16).padStart(2, '0');
}

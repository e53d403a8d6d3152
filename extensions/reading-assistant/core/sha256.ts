/** The SHA-256 digest of a text's UTF-8 form, as 64 lower-case hexadecimal digits. */
export async function sha256(text: string): Promise<string> {
  try {
    const digest = await crypto.subtle.digest('SHA-256', new TextEncoder().encode(text));
    return Array.from(new Uint8Array(digest), toHex(2)).join('');
  } catch {
    // The platform offers digests to pages served over HTTPS only.
    return pureSHA256(text);
  }
}

/** The same digest without the platform's help. */
export function pureSHA256(text: string): string {
  // A fresh copy for each text, because compress adds every block's result into it.
  const hash = Uint32Array.from(INITIAL_HASH);
  const message = padMessage(new TextEncoder().encode(text));
  const schedule = new Uint32Array(64);
  for (let offset = 0; offset < message.byteLength; offset += 64) {
    fillSchedule(schedule, message, offset);
    compress(hash, schedule);
  }
  return Array.from(hash, toHex(8)).join('');
}

/**
 * Without the padding, a byte of 10 would give "a" instead of "0a", and the digest would come out
 * too short.
 */
function toHex(digits: number): (value: number) => string {
  return (value) => value.toString(16).padStart(digits, '0');
}

/** Appends a one bit, zeros up to whole blocks of 64 bytes, and the length in bits. */
function padMessage(bytes: Uint8Array): DataView {
  // The 9 are one byte for the one bit and eight for the length: 55 bytes of text fill one block
  // exactly, 56 take two.
  const padded = new Uint8Array(Math.ceil((bytes.length + 9) / 64) * 64);
  padded.set(bytes);
  padded[bytes.length] = 0x80;
  const view = new DataView(padded.buffer);
  // A DataView puts the high byte first unless told otherwise, which is the order SHA-256 needs
  // here and in fillSchedule.
  view.setBigUint64(padded.length - 8, BigInt(bytes.length) * 8n);
  return view;
}

function fillSchedule(schedule: Uint32Array, message: DataView, offset: number): void {
  for (let i = 0; i < 16; i++) schedule[i] = message.getUint32(offset + i * 4);
  for (let i = 16; i < 64; i++) {
    const a = schedule[i - 15]!;
    const b = schedule[i - 2]!;
    const s0 = rotate(a, 7) ^ rotate(a, 18) ^ (a >>> 3);
    const s1 = rotate(b, 17) ^ rotate(b, 19) ^ (b >>> 10);
    // The sum may be negative or exceed 32 bits; storing it in a Uint32Array reduces it modulo
    // 2^32.
    schedule[i] = schedule[i - 16]! + s0 + schedule[i - 7]! + s1;
  }
}

function compress(hash: Uint32Array, schedule: Uint32Array): void {
  // These are copies, so hash keeps the state from before the block until the last line adds the
  // two.
  let [a, b, c, d, e, f, g, h] = hash as unknown as EightWords;
  for (let i = 0; i < 64; i++) {
    const s1 = rotate(e, 6) ^ rotate(e, 11) ^ rotate(e, 25);
    const choice = (e & f) ^ (~e & g);
    const t1 = (h + s1 + choice + ROUND_CONSTANTS[i]! + schedule[i]!) | 0;
    const s0 = rotate(a, 2) ^ rotate(a, 13) ^ rotate(a, 22);
    const majority = (a & b) ^ (a & c) ^ (b & c);
    // The right side is complete before anything is assigned, so each word moves on with its old
    // value. Cutting the sums to 32 bits keeps them exact from round to round.
    [h, g, f, e, d, c, b, a] = [g, f, e, (d + t1) | 0, c, b, a, (t1 + s0 + majority) | 0];
  }
  [a, b, c, d, e, f, g, h].forEach((word, i) => (hash[i] = hash[i]! + word));
}

type EightWords = [number, number, number, number, number, number, number, number];

/**
 * The result is a signed number and can be negative, which does no harm as long as sums of it are
 * cut to 32 bits.
 */
function rotate(word: number, bits: number): number {
  return (word >>> bits) | (word << (32 - bits));
}

/**
 * Computed once while the module loads. The helpers can stand below because function declarations
 * are hoisted, but PRIMES has to come before the two tables made from it.
 */
const PRIMES = firstPrimes(64);
/** The first 32 bits of the fractional parts of the primes' square and cube roots. */
const INITIAL_HASH = PRIMES.slice(0, 8).map((prime) => fractionBits(Math.sqrt(prime)));
const ROUND_CONSTANTS = PRIMES.map((prime) => fractionBits(Math.cbrt(prime)));

function firstPrimes(count: number): number[] {
  const primes: number[] = [];
  for (let number = 2; primes.length < count; number++) {
    // It is enough to divide by the primes found so far, as a composite number has a smaller prime
    // factor.
    if (primes.every((prime) => number % prime !== 0)) primes.push(number);
  }
  return primes;
}

function fractionBits(root: number): number {
  // For the prime 2, the root 1.41421356… leaves 0.41421356…, which gives 1779033703, or 6a09e667
  // in hexadecimal.
  return Math.floor((root % 1) * 2 ** 32);
}

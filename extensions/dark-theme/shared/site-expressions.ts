import { cachedFactory } from './cached-factory.ts';

/**
 * Regular expressions that people write into site lists. One such as /(\w+\.?)+\.example\.com/ can take
 * twice as long with each further character of an address: half a minute for a usual one, while nothing
 * else happens, until the browser gives up. Such an expression finds nothing any more.
 */

/** For all that is tried with one address. */
const MAX_MILLISECONDS = 100;

/** Nobody looks for more of an address, and there are endless ones. */
const MAX_LENGTH = 300;

/** A page asks again and again for those of its frames. */
const MAX_KNOWN_ADDRESSES = 100;

/** Without one, the time grows slowly. */
const repeatedGroup = /\)[*+{]/;

export class SiteExpression {
  readonly #regExp: RegExp;
  #isTooSlow = false;

  /** Throws for an expression that doesn't compile. */
  constructor(source: string) {
    this.#regExp = new RegExp(source);
  }

  get isTooSlow(): boolean {
    return this.#isTooSlow;
  }

  test(address: string): boolean {
    return !this.#isTooSlow && this.#search(address);
  }

  readonly #search = cachedFactory((address: string): boolean => {
    const canGetSlow = repeatedGroup.test(this.#regExp.source);
    const text = canGetSlow ? address.slice(0, MAX_LENGTH) : address;
    try {
      // A busy device can stop for a moment, but hardly twice.
      this.#isTooSlow = canGetSlow && this.#getsSlow(text) && this.#getsSlow(text);
      return !this.#isTooSlow && this.#regExp.test(text);
    } catch {
      this.#isTooSlow = true;
      return false;
    }
  }, MAX_KNOWN_ADDRESSES);

  /** Tries ever longer parts of the address, to know before it takes too long. */
  #getsSlow(address: string): boolean {
    // Most time goes by where the next character doesn't fit, so one of each kind is tried.
    const nextOnes = new Set(
      address.replace(/[a-z]/g, 'a').replace(/[A-Z]/g, 'A').replace(/\d/g, '0'),
    );
    let now = performance.now();
    const limit = now + MAX_MILLISECONDS;
    let end = 1;
    while (end <= address.length) {
      const start = now;
      const part = address.slice(0, end);
      for (const next of nextOnes) {
        this.#regExp.test(part + next);
        now = performance.now();
        if (now > limit) return true;
      }
      // Each further character can take twice the time or more, so larger steps are for quick ones.
      end += now - start > 1 ? 1 : 4;
    }
    return false;
  }
}

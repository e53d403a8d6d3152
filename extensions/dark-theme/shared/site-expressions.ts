/**
 * Regular expressions that people write into site lists. One such as /(\w+\.?)+\.example\.com/ can take
 * twice as long with each further character of an address: half a minute for a usual one, while nothing
 * else happens, until the browser gives up. Such an expression finds nothing any more.
 */

const MAX_MILLISECONDS = 100;

/** Nobody looks for more of an address, and there are endless ones. */
const MAX_TRIED_LENGTH = 300;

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
    if (this.#isTooSlow) return false;
    try {
      this.#isTooSlow = repeatedGroup.test(this.#regExp.source) && this.#getsSlow(address);
      return !this.#isTooSlow && this.#regExp.test(address);
    } catch {
      this.#isTooSlow = true;
      return false;
    }
  }

  /** Tries ever longer parts of the address, to know before it takes too long. */
  #getsSlow(address: string): boolean {
    // Most time goes by where the next character doesn't fit, so one of each kind is tried.
    const nextOnes = new Set(
      address.replace(/[a-z]/g, 'a').replace(/[A-Z]/g, 'A').replace(/\d/g, '0'),
    );
    const length = Math.min(address.length, MAX_TRIED_LENGTH);
    for (let end = 1; end <= length; end++) {
      const part = address.slice(0, end);
      // A busy device can stop for a moment, but hardly twice.
      if (this.#isSlowFor(part, nextOnes) && this.#isSlowFor(part, nextOnes)) return true;
    }
    return false;
  }

  #isSlowFor(part: string, nextOnes: ReadonlySet<string>): boolean {
    const start = performance.now();
    for (const next of nextOnes) this.#regExp.test(part + next);
    return performance.now() - start > MAX_MILLISECONDS;
  }
}

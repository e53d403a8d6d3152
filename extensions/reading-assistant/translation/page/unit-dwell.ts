/** A unit that the reader only scrolls past is not translated. */
export const DWELL_MS = 200;
/** Screens a second at which nobody reads. */
const RUSH_SPEED = 3;
/** While the page scrolls, it says so in every frame. */
const RUSH_END_MS = 100;

/** Tells when the reader has stayed near a unit. */
export class UnitDwell {
  readonly #report: (unit: Element) => void;
  readonly #timers = new Map<Element, ReturnType<typeof setTimeout>>();
  #lastScroll = { top: scrollY, time: 0 };
  #lastRush = -Infinity;

  constructor(report: (unit: Element) => void) {
    this.#report = report;
  }

  get isUnderWay(): boolean {
    return this.#timers.size > 0;
  }

  start(unit: Element): void {
    if (this.#timers.has(unit)) return;
    const end = () => {
      this.#timers.delete(unit);
      if (this.#isRushing()) this.start(unit);
      else this.#report(unit);
    };
    this.#timers.set(unit, setTimeout(end, DWELL_MS));
  }

  cancel(unit: Element): void {
    clearTimeout(this.#timers.get(unit));
    this.#timers.delete(unit);
  }

  cancelAll(): void {
    for (const unit of this.#timers.keys()) this.cancel(unit);
  }

  /** To be called whenever the page has scrolled. */
  measureSpeed(): void {
    const time = performance.now();
    const screens = Math.abs(scrollY - this.#lastScroll.top) / innerHeight;
    const seconds = (time - this.#lastScroll.time) / 1000;
    if (screens > RUSH_SPEED * seconds) this.#lastRush = time;
    this.#lastScroll = { top: scrollY, time };
  }

  /** The reader is on the way to another place. */
  #isRushing(): boolean {
    return performance.now() - this.#lastRush < RUSH_END_MS;
  }
}

import { UnitDwell } from './unit-dwell.ts';

const RUN_LENGTH = 50;
const CHECK_INTERVAL_MS = 100;
/** Around the screen: what counts as in view. */
const VIEW_MARGIN = '200px 0px 200px 0px';

/** Hears of the reader's way through the units. */
export interface UnitListener {
  /** The reader has come near the unit, and stayed. */
  onNear: (unit: Element) => void;
  onLeft: (unit: Element) => void;
  /** The unit has come into view or out of it. */
  onViewChange: (unit: Element) => void;
}

/** Neighbouring units, in document order. */
interface Run {
  units: Element[];
  isObserved: boolean;
}

/**
 * Tells when units come near the screen, and when into view. Observing thousands of them would slow
 * down every scrolled frame, so only those in runs close to the screen are observed one by one.
 */
export class UnitWatcher {
  readonly #listener: UnitListener;
  readonly #dwell: UnitDwell;
  readonly #viewObserver: IntersectionObserver;
  #nearObserver: IntersectionObserver;
  readonly #unitsInView = new Set<Element>();
  readonly #runs = new Set<Run>();
  readonly #runOfUnit = new Map<Element, Run>();
  #lastRun: Run | undefined;
  #listening: AbortController | undefined;
  #timer: ReturnType<typeof setTimeout> | undefined;
  #lastCheck = 0;

  /** @param margin around the screen, as `IntersectionObserver` takes it: what counts as near */
  constructor(margin: string, listener: UnitListener) {
    this.#listener = listener;
    this.#dwell = new UnitDwell(listener.onNear);
    this.#nearObserver = this.#createNearObserver(margin);
    this.#viewObserver = new IntersectionObserver(
      (reports) => {
        for (const { target: unit, isIntersecting } of reports) {
          if (isIntersecting) this.#unitsInView.add(unit);
          else this.#unitsInView.delete(unit);
          listener.onViewChange(unit);
        }
      },
      { rootMargin: VIEW_MARGIN },
    );
  }

  /** Reports the unit anew, also one that is watched already. */
  watch(unit: Element): void {
    this.unwatch(unit);
    const run = this.#getRunFor(unit);
    run.units.push(unit);
    this.#runOfUnit.set(unit, run);
    if (run.isObserved) this.#observe(unit);
    else this.#requestCheck();
    this.#listen();
  }

  unwatch(unit: Element): void {
    const run = this.#runOfUnit.get(unit);
    if (!run) return;
    this.#unobserve(unit);
    this.#runOfUnit.delete(unit);
    run.units.splice(run.units.indexOf(unit), 1);
    if (run.units.length === 0) this.#runs.delete(run);
    if (this.#runs.size === 0) this.stop();
  }

  isInView(unit: Element): boolean {
    return this.#unitsInView.has(unit);
  }

  /** The reader has just come near some units, and may stay. */
  get isDwelling(): boolean {
    return this.#dwell.isUnderWay;
  }

  setMargin(margin: string): void {
    this.#nearObserver.disconnect();
    this.#nearObserver = this.#createNearObserver(margin);
    for (const { units, isObserved } of this.#runs) {
      if (isObserved) for (const unit of units) this.#nearObserver.observe(unit);
    }
    this.#requestCheck();
  }

  /** Forgets all units. */
  stop(): void {
    this.#listening?.abort();
    this.#listening = undefined;
    clearTimeout(this.#timer);
    this.#timer = undefined;
    this.#nearObserver.disconnect();
    this.#viewObserver.disconnect();
    this.#dwell.cancelAll();
    this.#unitsInView.clear();
    this.#runs.clear();
    this.#runOfUnit.clear();
    this.#lastRun = undefined;
  }

  #createNearObserver(margin: string): IntersectionObserver {
    return new IntersectionObserver(
      (reports) => {
        for (const { target: unit, isIntersecting } of reports) {
          if (isIntersecting) {
            this.#dwell.start(unit);
          } else {
            this.#dwell.cancel(unit);
            this.#listener.onLeft(unit);
          }
        }
      },
      { rootMargin: margin },
    );
  }

  #getRunFor(unit: Element): Run {
    const last = this.#lastRun?.units.at(-1);
    const isNext = last && last.compareDocumentPosition(unit) & Node.DOCUMENT_POSITION_FOLLOWING;
    if (this.#lastRun && isNext && this.#lastRun.units.length < RUN_LENGTH) return this.#lastRun;
    this.#lastRun = { units: [], isObserved: false };
    this.#runs.add(this.#lastRun);
    return this.#lastRun;
  }

  #observe(unit: Element): void {
    this.#nearObserver.observe(unit);
    this.#viewObserver.observe(unit);
  }

  #unobserve(unit: Element): void {
    this.#nearObserver.unobserve(unit);
    this.#viewObserver.unobserve(unit);
    this.#dwell.cancel(unit);
    this.#unitsInView.delete(unit);
  }

  /** Runs come near by scrolling, or because the text above them changes its height. */
  #listen(): void {
    if (this.#listening) return;
    this.#listening = new AbortController();
    const { signal } = this.#listening;
    const check = () => this.#requestCheck();
    const follow = () => {
      this.#dwell.measureSpeed();
      check();
    };
    document.addEventListener('scroll', follow, { capture: true, passive: true, signal });
    const sizes = new ResizeObserver(check);
    sizes.observe(document.body);
    signal.addEventListener('abort', () => sizes.disconnect());
  }

  #requestCheck(): void {
    const wait = Math.max(0, this.#lastCheck + CHECK_INTERVAL_MS - performance.now());
    this.#timer ??= setTimeout(() => this.#checkRuns(), wait);
  }

  #checkRuns(): void {
    this.#timer = undefined;
    this.#lastCheck = performance.now();
    const [above = 0, below = 0] = this.#getNearHeights();
    for (const run of this.#runs) {
      const { top, bottom } = getExtent(run);
      const isNear = bottom >= -above && top <= innerHeight + below;
      if (isNear === run.isObserved) continue;
      run.isObserved = isNear;
      for (const unit of run.units) {
        if (isNear) {
          this.#observe(unit);
        } else {
          this.#unobserve(unit);
          // An observer never reports what it no longer observes.
          this.#listener.onLeft(unit);
        }
      }
    }
  }

  /** One screen more than the margin, to be there before the reader. */
  #getNearHeights(): number[] {
    const [top = '', , bottom = ''] = this.#nearObserver.rootMargin.split(' ');
    return [top, bottom].map((length) => {
      const pixels = Number.parseFloat(length) * (length.endsWith('%') ? innerHeight / 100 : 1);
      return Math.max(0, pixels) + innerHeight;
    });
  }
}

function getExtent({ units }: Run): { top: number; bottom: number } {
  const first = units[0]!.getBoundingClientRect();
  const last = units.at(-1)!.getBoundingClientRect();
  return { top: Math.min(first.top, last.top), bottom: Math.max(first.bottom, last.bottom) };
}

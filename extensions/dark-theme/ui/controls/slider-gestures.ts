import { clamp, scale } from '../../shared/numbers.ts';
import { throttle } from '../../shared/throttle.ts';
import { followPointer, getPressPlace, startsDrag } from './follow-pointer.ts';
import type { PointerPlace } from './follow-pointer.ts';
import type { SliderProps } from './slider.ts';
import { stickToStep } from './stick-to-step.ts';

/** How far the wheel turns for the whole range. */
const WHEEL_RANGE = 1000;
/** Milliseconds after the last turn of the wheel or the last key. */
const COMMIT_DELAY = 400;
/** Pixels after which a finger's direction is clear: thumbs begin with a little swing. */
const DECISIVE_DISTANCE = 16;

type Change = (value: number, props: SliderProps) => number;

const keys: Record<string, Change> = {
  ArrowRight: (value, { step }) => value + step,
  ArrowUp: (value, { step }) => value + step,
  ArrowLeft: (value, { step }) => value - step,
  ArrowDown: (value, { step }) => value - step,
  PageUp: (value, { step }) => value + 10 * step,
  PageDown: (value, { step }) => value - 10 * step,
  Home: (_value, { min }) => min,
  End: (_value, { max }) => max,
};

/** What the user does with a slider, from one drawing to the next. */
export class SliderGestures {
  /** Of the latest drawing. */
  props: SliderProps;
  readonly #draw: () => void;
  #gesture: 'drag' | 'nudges' | null = null;
  /** Shows in place of the value until the page has taken it. */
  #activeValue: number | null = null;
  /** What wheel and keys have added up to, not yet at a step. */
  #nudgedValue = 0;
  #commitTimer?: ReturnType<typeof setTimeout>;

  constructor(props: SliderProps, draw: () => void) {
    this.props = props;
    this.#draw = draw;
  }

  get isActive(): boolean {
    return this.#gesture !== null;
  }

  get shownValue(): number {
    return this.#activeValue ?? this.props.value;
  }

  readonly onPress = (press: (MouseEvent | TouchEvent) & { currentTarget: Element }): void => {
    if (this.isActive || !startsDrag(press)) return;
    const start = getPressPlace(press);
    const getValue = this.#measure(press.currentTarget, start);
    // The browser doesn't cancel every swipe that scrolls the page, and none where nothing scrolls.
    let isDirectionOpen = press.type === 'touchstart';
    let seemsToScroll = false;
    this.#gesture = 'drag';
    this.#show(getValue(start));
    const cancel = followPointer(press, {
      move: (place) => {
        if (isDirectionOpen) {
          seemsToScroll = isScroll(start, place);
          isDirectionOpen = getDistance(start, place) < DECISIVE_DISTANCE;
          if (seemsToScroll && !isDirectionOpen) return cancel();
        }
        this.#show(getValue(place));
        this.props.onPreview?.(getValue(place));
      },
      up: (place) => {
        if (seemsToScroll) return cancel();
        this.#activeValue = getValue(place);
        this.#finish();
        this.props.onChange(stickToStep(getValue(place), this.props.step));
      },
      cancel: () => {
        this.#activeValue = null;
        this.#finish();
      },
    });
  };

  readonly onWheel = (event: WheelEvent): void => {
    this.#nudge(
      event,
      (value, { min, max }) => value - scale(event.deltaY, 0, WHEEL_RANGE, 0, max - min),
    );
  };

  readonly onKeyDown = (event: KeyboardEvent): void => {
    const change = keys[event.key];
    if (change) this.#nudge(event, change);
  };

  /** Gives the way from a place in the window to a value. */
  #measure(slider: Element, start: PointerPlace): (place: PointerPlace) => number {
    const track = slider.querySelector('.slider__track')!.getBoundingClientRect();
    const thumb = slider.querySelector('.slider__thumb')!.getBoundingClientRect();
    // A thumb that is taken off its centre stays where it is.
    const isOnThumb = thumb.left <= start.clientX && start.clientX <= thumb.right;
    const offset = isOnThumb ? (thumb.left + thumb.right) / 2 - start.clientX : 0;
    return ({ clientX }) => {
      const { min, max } = this.props;
      return clamp(scale(clientX + offset, track.left, track.right, min, max), min, max);
    };
  }

  /** Nudges that follow each other closely are reported together. */
  #nudge(event: Event, change: Change): void {
    event.preventDefault();
    if (this.#gesture === 'drag') return;
    const { min, max } = this.props;
    const value = this.#gesture ? this.#nudgedValue : this.shownValue;
    this.#gesture = 'nudges';
    this.#nudgedValue = clamp(change(value, this.props), min, max);
    clearTimeout(this.#commitTimer);
    this.#showNudged();
  }

  readonly #showNudged = throttle(() => {
    clearTimeout(this.#commitTimer);
    this.#commitTimer = setTimeout(this.#commitNudges, COMMIT_DELAY);
    // Who has seen the new value may close the popup before.
    addEventListener('pagehide', this.#commitNudges);
    this.#show(stickToStep(this.#nudgedValue, this.props.step));
  });

  readonly #commitNudges = (): void => {
    clearTimeout(this.#commitTimer);
    removeEventListener('pagehide', this.#commitNudges);
    const value = this.#activeValue!;
    this.#finish();
    this.props.onChange(value);
  };

  #show(value: number): void {
    this.#activeValue = value;
    this.#draw();
  }

  /** What shows last stays until the page draws the slider with its new value. */
  #finish(): void {
    this.#gesture = null;
    this.#draw();
    this.#activeValue = null;
  }
}

/** Firefox leaves a swipe to the slider when it is within 30 degrees of the horizontal. */
function isScroll(start: PointerPlace, end: PointerPlace): boolean {
  const slope = (end.clientY - start.clientY) / (end.clientX - start.clientX);
  return Math.abs(slope) > Math.tan(Math.PI / 6);
}

function getDistance(start: PointerPlace, end: PointerPlace): number {
  return Math.hypot(end.clientX - start.clientX, end.clientY - start.clientY);
}

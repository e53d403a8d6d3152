import type { FabGesture } from '../../core/button-settings.ts';

/** Pixels that a finger may move while it presses. */
const DRAG_THRESHOLD = 5;
const LONG_PRESS_DURATION = 500;
const DOUBLE_CLICK_PAUSE_MS = 250;
/** The second of two clicks within this time, where they mean no more than one, is a slip. */
const SLIP_PAUSE_MS = 300;

export interface GestureListeners {
  onPress: () => void;
  /** The way from where the press began, in pixels. */
  onDrag: (x: number, y: number) => void;
  onDrop: () => void;
  onGesture: (gesture: FabGesture) => void;
  onLongPressEnd: () => void;
  /** A click has to wait only where a second one has a meaning. */
  hasDoubleClick: () => boolean;
}

interface Press {
  x: number;
  y: number;
  isOver: boolean;
  isDrag: boolean;
  isLong: boolean;
  timer: ReturnType<typeof setTimeout>;
}

/** Tells apart what a mouse, a pen or a finger does with an element. */
export class Gestures {
  /** Of the last press; a mouse until there was one. */
  pointerType = 'mouse';
  readonly #listeners: GestureListeners;
  #press: Press | undefined;
  #clickTimer: ReturnType<typeof setTimeout> | undefined;
  #lastClick = -Infinity;

  constructor(element: HTMLElement, listeners: GestureListeners) {
    this.#listeners = listeners;
    element.addEventListener('pointerdown', (event) => this.#begin(event, element));
    element.addEventListener('pointermove', (event) => this.#move(event));
    element.addEventListener('pointerup', () => this.#end());
    // The system has taken the touch over.
    element.addEventListener('pointercancel', () => this.#end());
    element.addEventListener('click', (event) => this.#click(event), true);
    element.addEventListener('contextmenu', (event) => this.#openMenu(event));
  }

  #begin(
    { pointerType, pointerId, isPrimary, button, clientX, clientY }: PointerEvent,
    element: HTMLElement,
  ): void {
    this.pointerType = pointerType;
    if (!isPrimary || button !== 0) return;
    element.setPointerCapture(pointerId);
    clearTimeout(this.#press?.timer);
    this.#press = {
      x: clientX,
      y: clientY,
      isOver: false,
      isDrag: false,
      isLong: false,
      timer: setTimeout(() => this.#pressLong(), LONG_PRESS_DURATION),
    };
    this.#listeners.onPress();
  }

  #move({ clientX, clientY }: PointerEvent): void {
    const press = this.#press;
    if (!press || press.isOver) return;
    const [x, y] = [clientX - press.x, clientY - press.y];
    if (!press.isDrag && Math.hypot(x, y) <= DRAG_THRESHOLD) return;
    press.isDrag = true;
    clearTimeout(press.timer);
    this.#listeners.onDrag(x, y);
  }

  #end(): void {
    const press = this.#press;
    if (!press || press.isOver) return;
    press.isOver = true;
    clearTimeout(press.timer);
    if (press.isLong) this.#listeners.onLongPressEnd();
    if (press.isDrag) this.#listeners.onDrop();
  }

  /** Once in a press, whoever notices it first: the timer or the browser. */
  #pressLong(): void {
    const press = this.#press;
    if (!press || press.isDrag || press.isLong) return;
    press.isLong = true;
    clearTimeout(press.timer);
    this.#listeners.onGesture('long_press');
  }

  #openMenu(event: MouseEvent): void {
    event.preventDefault();
    if (this.pointerType === 'touch') this.#pressLong();
    else this.#listeners.onGesture('right_click');
  }

  #click(event: MouseEvent): void {
    // One from the keyboard has no press of its own.
    if (event.detail > 0 && (this.#press?.isDrag || this.#press?.isLong)) {
      event.preventDefault();
      event.stopPropagation();
    } else if (!this.#listeners.hasDoubleClick()) {
      const pause = event.timeStamp - this.#lastClick;
      this.#lastClick = event.timeStamp;
      if (pause > SLIP_PAUSE_MS) this.#listeners.onGesture('click');
    } else if (this.#clickTimer) {
      this.#stopWaiting();
      this.#listeners.onGesture('double_click');
    } else {
      this.#clickTimer = setTimeout(() => {
        this.#stopWaiting();
        this.#listeners.onGesture('click');
      }, DOUBLE_CLICK_PAUSE_MS);
    }
  }

  #stopWaiting(): void {
    clearTimeout(this.#clickTimer);
    this.#clickTimer = undefined;
  }
}

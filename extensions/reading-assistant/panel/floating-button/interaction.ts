import { buttonSettings, type FabGesture, type Position } from '../../core/button-settings.ts';
import { CUSTOM_EVENTS } from '../../core/custom-events.ts';
import { generalSettings } from '../../core/general-settings.ts';
import { interfaceLayer } from '../../core/page-state.ts';
import { debounce } from '../../core/timing.ts';
import type { PanelLogic } from '../panel-logic.ts';
import { visibleArea } from '../visible-area.ts';
import { fabActions } from './actions.ts';
import type { FabElements } from './elements.ts';
import { Gestures } from './gestures.ts';
import {
  comeOut,
  findRest,
  followEdges,
  getFirstPosition,
  keepInside,
  SAFE_MARGIN,
  type FabState,
} from './placement.ts';
import { readFabAction } from './stored-actions.ts';

/** What the rest of the page script can do with the floating button. */
export interface FabLogic {
  /** Shows or hides the button, as stored when nothing is given. */
  toggleFabVisibility: (forceState?: boolean) => void;
  /** Lets the button go back to its place at an edge. */
  retractFab: () => void;
}

/** The light on the button's rim, which faces the middle of the screen. */
interface StatusLight {
  updateDirection: () => void;
}

const RESIZE_PAUSE_MS = 200;
/** A finger can't hover, so the button stays out for a while. */
const TOUCH_STAY_MS = 2000;
/** Tells of on-screen keyboards, also before the button has been touched. */
const touchScreen = matchMedia('(pointer: coarse)');
/** What a keyboard writes into; an editor can be a page of its own. */
const WRITABLE = 'input, textarea, iframe, [contenteditable]';

export function initializeFabInteraction(
  { fabContainer }: FabElements,
  panelLogic: PanelLogic,
  statusLight?: StatusLight,
): FabLogic {
  const button = new FloatingButton(fabContainer, panelLogic, statusLight);
  return {
    toggleFabVisibility: (forceState) => button.toggleVisibility(forceState),
    retractFab: () => button.retract(),
  };
}

class FloatingButton {
  readonly #container: HTMLElement;
  readonly #panelLogic: PanelLogic;
  readonly #statusLight: StatusLight | undefined;
  readonly #gestures: Gestures;
  #state: FabState = '';
  /** Where the reader left the button, to which it returns from wherever the screen put it. */
  #home = buttonSettings.place.read();
  #position: Position = { x: 0, y: 0 };
  /** Ends what lets the button retract by itself. */
  #waiting = new AbortController();
  /** The highest that the screen has been at this width. */
  #fullScreen = { width: 0, height: 0 };
  #hasKeyboard = false;

  constructor(container: HTMLElement, panelLogic: PanelLogic, statusLight?: StatusLight) {
    this.#container = container;
    this.#panelLogic = panelLogic;
    this.#statusLight = statusLight;
    this.#gestures = this.#listen();
    this.retract();
  }

  toggleVisibility(isShown = generalSettings.showsButton.read()): void {
    this.#container.style.display = isShown ? 'block' : 'none';
    if (isShown) this.#statusLight?.updateDirection();
  }

  retract(): void {
    if (this.#state === 'dragging') return;
    if (this.#panelLogic.isOpen) {
      this.#comeOut();
      return;
    }
    this.#waiting.abort();
    const screen = this.#getScreen();
    const home = this.#home ? followEdges(this.#home, screen) : getFirstPosition(screen);
    const { state, position } = findRest(home, screen);
    this.#show(state, position);
  }

  #comeOut(): void {
    if (this.#state === 'dragging') return;
    this.#waiting.abort();
    this.#show('is-active', comeOut(this.#position, visibleArea()));
  }

  #show(state: FabState, position: Position): void {
    this.#state = state;
    this.#position = position;
    this.#container.className = state;
    this.#container.style.left = `${position.x}px`;
    this.#container.style.top = `${position.y}px`;
    this.#statusLight?.updateDirection();
  }

  #listen(): Gestures {
    const container = this.#container;
    container.addEventListener('pointerenter', ({ pointerType }) => {
      if (pointerType === 'mouse') this.#comeOut();
    });
    container.addEventListener('pointerleave', ({ pointerType }) => {
      if (pointerType === 'mouse' && !this.#panelLogic.isOpen) this.#retractWhenMouseIsAway();
    });
    // The button has only now arrived where the light looks for it.
    container.addEventListener('transitionend', () => this.#statusLight?.updateDirection());
    document.addEventListener(CUSTOM_EVENTS.PANEL_STATE_SYNC, () => {
      this.#home = buttonSettings.place.read();
      this.toggleVisibility();
      this.retract();
    });
    window.visualViewport?.addEventListener(
      'resize',
      debounce(() => {
        if (!this.#getScreen().hasKeyboard) this.retract();
      }, RESIZE_PAUSE_MS),
    );
    let start = this.#position;
    return new Gestures(container, {
      onPress: () => {
        this.#waiting.abort();
        start = this.#position;
      },
      onDrag: (x, y) => {
        this.#show('dragging', { x: start.x + x, y: start.y + y });
      },
      onDrop: () => {
        const dropped = keepInside(this.#position, visibleArea());
        const { width, height } = this.#getScreen();
        this.#home = { ...findRest(dropped, { width, height }).position, width, height };
        buttonSettings.place.save(this.#home);
        this.#show('', dropped);
        this.retract();
      },
      onGesture: (gesture) => this.#handleGesture(gesture),
      onLongPressEnd: () => this.#panelLogic.setIgnoreOutsideClick(),
      hasDoubleClick: () => readFabAction('double_click') !== 'none',
    });
  }

  #handleGesture(gesture: FabGesture): void {
    const action = readFabAction(gesture);
    if (action === 'none') return;
    if (this.#state === 'snapped') this.#comeOut();
    fabActions.find(({ value }) => value === action)?.run?.(this.#panelLogic.togglePanel);
    if (this.#gestures.pointerType === 'touch' && action !== 'toggle_panel') this.#retractLater();
  }

  #retractLater(): void {
    if (this.#panelLogic.isOpen) return;
    const signal = this.#startWaiting();
    const timer = setTimeout(() => this.retract(), TOUCH_STAY_MS);
    signal.addEventListener('abort', () => clearTimeout(timer));
    const ownParts = [this.#container, this.#panelLogic.panel];
    const retractAtClick = (click: MouseEvent) => {
      const path = click.composedPath();
      if (!ownParts.some((part) => path.includes(part))) this.retract();
    };
    document.addEventListener('click', retractAtClick, { capture: true, signal });
  }

  /** It has to cross the gap between the button and the edge without chasing the button away. */
  #retractWhenMouseIsAway(): void {
    const signal = this.#startWaiting();
    const retractWhenAway = ({ clientX, clientY }: MouseEvent) => {
      const { left, top, right, bottom } = this.#container.getBoundingClientRect();
      const distance = Math.max(left - clientX, clientX - right, top - clientY, clientY - bottom);
      if (distance > SAFE_MARGIN) this.retract();
    };
    window.addEventListener('pointermove', retractWhenAway, { signal });
  }

  #startWaiting(): AbortSignal {
    this.#waiting.abort();
    this.#waiting = new AbortController();
    return this.#waiting.signal;
  }

  /** The visible area as it is without an on-screen keyboard, behind which the button stays. */
  #getScreen(): { width: number; height: number; hasKeyboard: boolean } {
    const { width, height } = visibleArea();
    const isSameWidth = Math.abs(width - this.#fullScreen.width) < 5;
    const fullHeight = isSameWidth ? Math.max(height, this.#fullScreen.height) : height;
    const isLow = touchScreen.matches && height < fullHeight * 0.8;
    // The keyboard stays for a moment after the field has lost the focus.
    const hasKeyboard = isLow && (this.#hasKeyboard || isWriting());
    this.#hasKeyboard = hasKeyboard;
    // Else another app has taken a part of the screen.
    this.#fullScreen = { width, height: isLow && !hasKeyboard ? height : fullHeight };
    return { width, height: hasKeyboard ? fullHeight : height, hasKeyboard };
  }
}

function isWriting(): boolean {
  const focused = interfaceLayer.shadowRoot?.activeElement ?? document.activeElement;
  return focused?.matches(WRITABLE) ?? false;
}

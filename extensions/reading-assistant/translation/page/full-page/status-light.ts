import { CUSTOM_EVENTS } from '../../../core/custom-events.ts';
import { generalSettings } from '../../../core/general-settings.ts';
import type { StatusLightState } from './task-arbiter.ts';

const HIDDEN_CLASS = 'hide-status-light';

/** The dot on the rim of the floating button that tells how full-page translation stands. */
export class FabStatusLight {
  readonly #fabContainer: Element;
  readonly #lightElement: HTMLElement;
  #currentState: StatusLightState = 'idle';

  constructor(fabContainer: Element, lightElement: HTMLElement) {
    this.#fabContainer = fabContainer;
    this.#lightElement = lightElement;
    this.updateVisibility(generalSettings.showsStatusLight.read());
    document.addEventListener(CUSTOM_EVENTS.STATUS_LIGHT_TOGGLED, ({ detail }) => {
      this.updateVisibility(detail.show);
    });
  }

  updateVisibility(show: boolean): void {
    this.#lightElement.classList.toggle(HIDDEN_CLASS, !show);
  }

  setState(state: StatusLightState): void {
    if (state === this.#currentState) return;
    this.#lightElement.classList.replace(`status-${this.#currentState}`, `status-${state}`);
    this.#currentState = state;
  }

  /** Turns the light to the side of the button that faces the middle of the window. */
  updateDirection(): void {
    if (!document.body.classList.contains('ao3-full-page-mode')) return;
    const { left, top, width, height } = this.#fabContainer.getBoundingClientRect();
    const across = innerWidth / 2 - (left + width / 2);
    const down = innerHeight / 2 - (top + height / 2);
    const angle = (Math.atan2(down, across) * 180) / Math.PI + 90;
    this.#lightElement.style.setProperty('--light-angle', `${angle}deg`);
  }
}

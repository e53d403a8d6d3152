import { updateLabel, type ValueControl } from './controls.ts';
import type { SettingsPanelController } from './controller.ts';

/**
 * A part of the settings panel that edits some of the stored values. It keeps no copies of them:
 * whenever it draws, it reads the store.
 */
export abstract class BaseSettingsModule {
  /**
   * What the module adds to the panel, made once. With an element of the module's own id, its
   * section, they are shown and hidden together; without one they stand on the main page.
   */
  abstract readonly elements: HTMLElement[];
  readonly controller: SettingsPanelController;
  readonly id: string;

  constructor(controller: SettingsPanelController, id: string) {
    this.controller = controller;
    this.id = id;
  }

  /** Once, when the elements are in the panel: the place to fill fixed lists and to listen. */
  onInit(): void {}

  /** The section has been chosen. */
  onShow(): void {}

  /** Another section has been chosen, or none. */
  onHide(): void {}

  /**
   * Stored values may have changed: at start, at each opening, and when another page saved. A section
   * that is hidden draws itself when it is next shown.
   */
  onSync(): void {
    if (this.isShown) this.onShow();
  }

  /** The panel is about to close; what was typed has been saved. */
  onClose(): void {}

  /** The quick way to what the reader switches most. */
  onHeaderDoubleClick(): void {}

  get panel(): HTMLElement {
    return this.controller.panel;
  }

  get container(): HTMLElement | undefined {
    return this.elements.find(({ id }) => id === this.id);
  }

  get isShown(): boolean {
    return this.controller.currentSectionId === this.id;
  }

  /** The first match anywhere in the panel. */
  $<Match extends Element = HTMLElement>(selector: string): Match | null {
    return this.panel.querySelector<Match>(selector);
  }

  updateLabel(control?: ValueControl | null): void {
    if (control) updateLabel(control);
  }
}

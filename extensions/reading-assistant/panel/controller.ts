import { CUSTOM_EVENTS } from '../core/custom-events.ts';
import { generalSettings } from '../core/general-settings.ts';
import { runEach } from '../core/run-each.ts';
import { debounce } from '../core/timing.ts';
import { NOTICES_ID } from '../shim/page-notice.ts';
import type { BaseSettingsModule } from './base-module.ts';
import { onCloseRequest } from './close-requests.ts';
import { fillSelect, updateLabel, type ValueControl } from './controls.ts';
import { isMenuOpen, openMenusOnPress } from './drop-down.ts';
import { isFieldInUse, saveFieldsOnLeaving, saveOpenField } from './field-saving.ts';
import type { PanelElements } from './frame.ts';
import { dragByHeader, placePanel } from './panel-placement.ts';
import { routes } from './routes.ts';
import { getShadowWrapper } from './shadow-layer.ts';

const IGNORED_PRESSES_MS = 500;
const RESIZE_PAUSE_MS = 150;
const BUSY_RETRY_MS = 200;
/** A press on these leaves the panel open. */
const OWN_PARTS = ['ao3-trans-settings-panel', 'ao3-trans-fab-container', NOTICES_ID];
const VALUE_CONTROLS = 'input.settings-control, select.settings-control, textarea.settings-control';

/** Opens and closes the settings panel, shows one section at a time, and leads the modules. */
export class SettingsPanelController {
  readonly panelElements: PanelElements;
  readonly panel: HTMLElement;
  currentSectionId: string | undefined;
  readonly #modules = new Map<string, BaseSettingsModule>();
  readonly #onToggle: (() => void) | undefined;
  readonly #onClose: (() => void) | undefined;
  #lastIgnoredPress = 0;
  /** Ends when the panel closes. */
  #opening: AbortController | undefined;
  #hasRestoredRoute = false;
  #syncFrame = 0;
  #syncTimer: ReturnType<typeof setTimeout> | undefined;

  constructor(
    panelElements: PanelElements,
    rerenderMenuCallback?: () => void,
    onPanelCloseCallback?: () => void,
  ) {
    this.panelElements = panelElements;
    this.panel = panelElements.panel;
    this.#onToggle = rerenderMenuCallback;
    this.#onClose = onPanelCloseCallback;
    this.#listen();
  }

  get isOpen(): boolean {
    return this.panel.style.display === 'flex';
  }

  registerModule(id: string, module: BaseSettingsModule): void {
    const { body, routeGroup } = this.panelElements;
    this.#modules.set(id, module);
    if (module.container) body.append(...module.elements);
    else routeGroup.before(...module.elements);
    module.onInit();
  }

  getModule(id: string): BaseSettingsModule | undefined {
    return this.#modules.get(id);
  }

  /** Fills the list of further functions with those that have a module. */
  offerRoutes(): void {
    fillSelect(this.panelElements.glossaryActionsSelect, [
      { value: '', text: '请选择一个功能' },
      ...routes.filter(({ sectionId }) => this.#modules.has(sectionId)),
    ]);
  }

  /** Shows the elements of one module in place of those shown before. */
  switchSection(sectionId?: string): void {
    saveOpenField();
    const previous = this.#modules.get(this.currentSectionId ?? '');
    for (const element of previous?.elements ?? []) element.style.display = 'none';
    previous?.onHide();
    this.currentSectionId = sectionId;
    const next = this.#modules.get(sectionId ?? '');
    for (const element of next?.elements ?? []) element.style.display = 'flex';
    next?.onShow();
  }

  syncAllModules(): void {
    saveOpenField();
    runEach([...this.#modules.values()].map((module) => () => module.onSync()));
    for (const control of this.panel.querySelectorAll<ValueControl>(VALUE_CONTROLS)) {
      updateLabel(control);
    }
    if (!this.isOpen) this.#forgetSecrets();
  }

  /** For a press that opens the panel and may still reach the page. */
  setIgnoreOutsideClick(): void {
    this.#lastIgnoredPress = Date.now();
  }

  togglePanel(): void {
    if (this.isOpen) this.#close();
    else this.#open();
    this.#onToggle?.();
  }

  #open(): void {
    this.panel.style.display = 'flex';
    this.#opening = new AbortController();
    onCloseRequest(() => this.togglePanel(), this.#opening.signal);
    // A section that throws must not keep the rest from opening.
    runEach([() => this.syncAllModules(), () => this.#restoreRoute()]);
  }

  #close(): void {
    saveOpenField();
    for (const module of this.#modules.values()) module.onClose();
    this.panel.style.display = 'none';
    this.#opening?.abort();
    this.#forgetSecrets();
    this.#onClose?.();
  }

  /** Only at the first opening: most pages are left without one. */
  #restoreRoute(): void {
    if (this.#hasRestoredRoute) return;
    this.#hasRestoredRoute = true;
    const { glossaryActionsSelect: select } = this.panelElements;
    select.value = generalSettings.lastRoute.read();
    updateLabel(select);
    this.#followRoute();
  }

  #followRoute(): void {
    const { value } = this.panelElements.glossaryActionsSelect;
    this.switchSection(routes.find((route) => route.value === value)?.sectionId);
  }

  /** The site's scripts can read the closed panel as well. */
  #forgetSecrets(): void {
    for (const field of this.panel.querySelectorAll<HTMLInputElement>('[data-secret]')) {
      field.value = '';
    }
  }

  #listen(): void {
    const { panel } = this;
    const { header, closeBtn, routeGroup, glossaryActionsSelect } = this.panelElements;
    dragByHeader(header, panel);
    // Also when it opens, and with every section and row that comes or goes.
    new ResizeObserver(() => {
      if (this.isOpen) placePanel(panel);
    }).observe(panel);
    header.addEventListener('dblclick', ({ target }) => {
      if (target === closeBtn) return;
      for (const module of this.#modules.values()) module.onHeaderDoubleClick();
    });
    closeBtn.addEventListener('click', () => this.togglePanel());
    document.addEventListener('mousedown', (press) => this.#closeOnPressOutside(press), true);
    openMenusOnPress(getShadowWrapper());
    saveFieldsOnLeaving(panel);

    glossaryActionsSelect.addEventListener('change', () => {
      generalSettings.lastRoute.save(glossaryActionsSelect.value);
      this.#followRoute();
      // On a small screen the section would begin below the panel's edge.
      routeGroup.scrollIntoView({ block: 'start' });
    });
    for (const type of ['input', 'change']) {
      panel.addEventListener(type, ({ target }) => {
        if ((target as Element).matches(VALUE_CONTROLS)) updateLabel(target as ValueControl);
      });
    }
    document.addEventListener(CUSTOM_EVENTS.PANEL_STATE_SYNC, () => {
      // Another page often changes several values at a time.
      cancelAnimationFrame(this.#syncFrame);
      this.#syncFrame = requestAnimationFrame(() => this.#syncWhenIdle());
    });
    window.visualViewport?.addEventListener(
      'resize',
      debounce(() => this.#fitIntoView(), RESIZE_PAUSE_MS),
    );
  }

  #closeOnPressOutside(press: MouseEvent): void {
    if (!this.isOpen || Date.now() - this.#lastIgnoredPress < IGNORED_PRESSES_MS) return;
    const isOwn = press
      .composedPath()
      .some((target) => target instanceof Element && OWN_PARTS.includes(target.id));
    const wrapper = getShadowWrapper();
    if (isOwn || isMenuOpen(wrapper) || wrapper.querySelector('.ao3-overlay')) return;
    this.togglePanel();
  }

  /** Takes nothing from under the reader's hands. */
  #syncWhenIdle(): void {
    clearTimeout(this.#syncTimer);
    if (!this.isOpen) return;
    if (isFieldInUse(this.panel) || isMenuOpen(getShadowWrapper())) {
      this.#syncTimer = setTimeout(() => this.#syncWhenIdle(), BUSY_RETRY_MS);
    } else {
      this.syncAllModules();
    }
  }

  #fitIntoView(): void {
    if (!this.isOpen) return;
    placePanel(this.panel);
    // The on-screen keyboard has made the panel lower.
    const field = this.panel.querySelector<HTMLElement>(':focus');
    field?.scrollIntoView({ block: 'nearest' });
  }
}

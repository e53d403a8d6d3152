import { SettingsPanelController } from './controller.ts';
import type { PanelElements } from './frame.ts';
import { settingsModules } from './modules.ts';

/** What the floating button and the menu commands know of the settings panel. */
export interface PanelLogic {
  panel: HTMLElement;
  readonly isOpen: boolean;
  togglePanel: () => void;
  setIgnoreOutsideClick: () => void;
}

/** Starts the panel with all its modules, and leaves it closed. */
export function initializeSettingsPanelLogic(
  panelElements: PanelElements,
  rerenderMenuCallback?: () => void,
  onPanelCloseCallback?: () => void,
  modules = settingsModules,
): PanelLogic {
  const controller = new SettingsPanelController(
    panelElements,
    rerenderMenuCallback,
    onPanelCloseCallback,
  );
  for (const { id, Module } of modules) controller.registerModule(id, new Module(controller, id));
  controller.offerRoutes();
  controller.syncAllModules();
  return {
    panel: controller.panel,
    get isOpen() {
      return controller.isOpen;
    },
    togglePanel: () => controller.togglePanel(),
    setIgnoreOutsideClick: () => controller.setIgnoreOutsideClick(),
  };
}

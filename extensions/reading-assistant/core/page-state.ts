interface InterfaceLayer {
  /** In the page's body. */
  shadowHost?: HTMLElement;
  shadowRoot?: ShadowRoot;
  /** Receives the floating button, the panel, the dialogs and the menus. */
  shadowWrapper?: HTMLElement;
}

/** The isolated layer for everything that the assistant shows of its own; filled once at start. */
export const interfaceLayer: InterfaceLayer = {};

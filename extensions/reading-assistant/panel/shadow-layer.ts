import { createElement } from '../core/create-element.ts';
import { interfaceLayer } from '../core/page-state.ts';
import { ignoreStrayPresses } from './double-press-guard.ts';
import { protectSelectAllShadowRoot } from './select-all-guard.ts';
import controls from './styles/controls.css';
import dialogs from './styles/dialogs.css';
import dropDown from './styles/drop-down.css';
import floatingButton from './styles/floating-button.css';
import layer from './styles/layer.css';
import panel from './styles/panel.css';
import { trackVisibleArea } from './visible-area.ts';

/** Without a size, so that the page stays free but for the layer's own elements. */
const HOST_STYLE = `
  position: fixed; inset: 0 auto auto 0; width: 0; height: 0; margin: 0; padding: 0; border: 0;
  overflow: visible; background: none; pointer-events: none; z-index: 2147483647;
`;

/** Builds the isolated layer for the assistant's own interface, once in a page. */
export function initShadowDOM(): void {
  if (interfaceLayer.shadowHost) return;
  const host = createElement('div', { id: 'yarrowen-host', popover: 'manual' });
  host.style.cssText = HOST_STYLE;
  document.body.append(host);

  const root = host.attachShadow({ mode: 'open' });
  const wrapper = createElement('div', { id: 'yarrowen-ui-wrapper', className: 'notranslate' });
  // The page says that it is English: the texts would come in mixed fonts and an English voice.
  wrapper.lang = 'zh-CN';
  root.append(createElement('style', {}, getUnifiedShadowCSS()), wrapper);

  Object.assign(interfaceLayer, { shadowHost: host, shadowRoot: root, shadowWrapper: wrapper });
  trackVisibleArea(host);
  protectSelectAllShadowRoot(host, wrapper);
  ignoreStrayPresses();
  // In the top layer it stays with the screen even when a filter on the body holds fixed elements.
  host.showPopover();
}

export function getUnifiedShadowCSS(): string {
  return [layer, floatingButton, panel, controls, dropDown, dialogs].join('\n');
}

/** Where everything of the layer goes. Only there once the layer has been built. */
export function getShadowWrapper(): HTMLElement {
  const { shadowWrapper } = interfaceLayer;
  if (!shadowWrapper) throw new Error('The interface layer has not been built');
  return shadowWrapper;
}

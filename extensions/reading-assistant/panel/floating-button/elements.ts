import { createButton, createElement } from '../../core/create-element.ts';
import { getShanghaiTimeString } from '../../core/shanghai-time.ts';
import { getShadowWrapper } from '../shadow-layer.ts';

export interface FabElements {
  /** Is what moves; everything else is drawn inside it. */
  fabContainer: HTMLElement;
  statusLight: HTMLElement;
}

let elements: FabElements | undefined;

/** Builds the floating button, once in a page. */
export function createFabUI(): FabElements {
  if (elements) return elements;
  const statusLight = createElement('span', {
    id: 'ao3-fab-status-light',
    className: 'fab-status-light status-idle',
  });
  const button = createButton(
    {
      id: 'ao3-trans-fab',
      className: checkChristmas() ? 'christmas-mode' : '',
      ariaLabel: 'Yarrowen',
    },
    createElement('span', { className: 'fab-icon' }),
    statusLight,
  );
  const fabContainer = createElement('div', { id: 'ao3-trans-fab-container' }, button);
  fabContainer.style.setProperty('--fab-icon-url', `url("${GM_getResourceURL('yIcon')}")`);
  fabContainer.style.setProperty('--santa-hat-url', `url("${GM_getResourceURL('santaHat')}")`);
  getShadowWrapper().append(fabContainer);
  elements = { fabContainer, statusLight };
  return elements;
}

/** Where most of the readers live, the day may have begun earlier than here. */
function checkChristmas(): boolean {
  return getShanghaiTimeString().slice(5, 10) === '12-25';
}

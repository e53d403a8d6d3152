import { createButton, createElement } from '../core/create-element.ts';
import { createIcon } from '../core/icons.ts';
import { REPOSITORY_URL } from '../core/project-addresses.ts';
import { createSelect } from './controls.ts';
import { getShadowWrapper } from './shadow-layer.ts';

/** The parts of the panel that belong to no module. */
export interface PanelElements {
  panel: HTMLElement;
  header: HTMLElement;
  closeBtn: HTMLElement;
  /** Scrolls. Holds the main page, the list of further functions, and their sections. */
  body: HTMLElement;
  /** Ends the main page. */
  routeGroup: HTMLElement;
  glossaryActionsSelect: HTMLSelectElement;
}

let elements: PanelElements | undefined;

/** Builds the empty frame, once in a page; it stays hidden until the controller opens it. */
export function createSettingsPanelUI(): PanelElements {
  if (elements) return elements;
  const closeBtn = createButton(
    { className: 'settings-panel-close-btn', title: '关闭', ariaLabel: '关闭' },
    '×',
  );
  const title = createElement(
    'div',
    { className: 'settings-panel-header-title' },
    createHomeLink(),
    createElement('h2', {}, `Yarrowen v${getReleaseNumber()}`),
  );
  const header = createElement('div', { className: 'settings-panel-header' }, title, closeBtn);
  const { group: routeGroup, control: glossaryActionsSelect } = createSelect({
    id: 'setting-glossary-actions',
    label: '更多功能',
    isLabelFixed: true,
  });
  const body = createElement('div', { className: 'settings-panel-body' }, routeGroup);
  const panel = createElement(
    'div',
    { id: 'ao3-trans-settings-panel', role: 'dialog', ariaLabel: 'Yarrowen' },
    header,
    body,
  );
  getShadowWrapper().append(panel);
  elements = { panel, header, closeBtn, body, routeGroup, glossaryActionsSelect };
  return elements;
}

function createHomeLink(): HTMLAnchorElement {
  return createElement(
    'a',
    {
      className: 'home-icon-link',
      title: '访问项目主页',
      href: REPOSITORY_URL,
      target: '_blank',
      rel: 'noopener noreferrer',
    },
    createIcon('home'),
  );
}

/** The version without its date. */
function getReleaseNumber(): string {
  return GM_info?.script.version.split('-')[0] ?? '';
}

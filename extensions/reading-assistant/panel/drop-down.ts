import { createButton, createElement } from '../core/create-element.ts';
import { createIcon } from '../core/icons.ts';
import { debounce } from '../core/timing.ts';
import { onCloseRequest } from './close-requests.ts';
import { saveOpenField } from './field-saving.ts';
import { holdFocus } from './focus.ts';
import { placeMenu } from './menu-placement.ts';
import { getShadowWrapper } from './shadow-layer.ts';

/** A press on one of an entry's own buttons, reported to the select as "ao3-dropdown-action". */
export type DropdownAction =
  /** The menu stays open: answer with `showEntryState`. */
  | { action: 'toggle'; value: string; button: HTMLButtonElement }
  /** The second press on the bin; the menu has closed. */
  | { action: 'delete'; value: string };

declare global {
  interface HTMLElementEventMap {
    'ao3-dropdown-action': CustomEvent<DropdownAction>;
  }
}

const SELECT = 'custom-styled-select';
const OPENING_KEYS = ['Enter', 'ArrowDown', 'ArrowUp'];
/**
 * At these, and at every character, a closed select would take another entry at once, also one that
 * makes something new.
 */
const CHOOSING_KEYS = ['ArrowLeft', 'ArrowRight', 'Home', 'End', 'PageUp', 'PageDown'];
const BACKDROP = 'custom-dropdown-backdrop';
/** Lets the press end that opens the menu. */
const OPENING_DELAY_MS = 10;
const FADE_MS = 200;
/** The panel finds its place after the on-screen keyboard has gone. */
const PANEL_SETTLES_MS = 200;

/** Gives the layer's selects menus of its own in place of the browser's. */
export function openMenusOnPress(wrapper: HTMLElement): void {
  const open = (event: Event) => {
    const select = event.target;
    if (!(select instanceof HTMLSelectElement) || !select.classList.contains(SELECT)) return;
    event.preventDefault();
    saveOpenField();
    setTimeout(() => createCustomDropdown(select, wrapper), OPENING_DELAY_MS);
  };
  const openOnPress = (press: MouseEvent) => {
    if (press.button === 0) open(press);
  };
  wrapper.addEventListener('mousedown', openOnPress, true);
  wrapper.addEventListener('keydown', (event) => {
    const { key, altKey, ctrlKey, metaKey } = event;
    const isCharacter = key.length === 1 && !ctrlKey;
    const isChoice = (isCharacter || CHOOSING_KEYS.includes(key)) && !altKey && !metaKey;
    if (isChoice || OPENING_KEYS.includes(key)) open(event);
  });
}

export function isMenuOpen(wrapper: HTMLElement): boolean {
  return wrapper.querySelector(`.${BACKDROP}`) !== null;
}

/** Opens a menu with the entries of a select, which stays the only holder of the value. */
export function createCustomDropdown(select: HTMLSelectElement, wrapper: HTMLElement): void {
  const { options, parentElement: group } = select;
  const hasChoice = options.length > 1 || options[0]?.disabled === false;
  // Leaving a field for the select can raise a question, which comes first.
  const isCovered = wrapper.querySelector('.ao3-overlay')?.contains(select) === false;
  if (isMenuOpen(wrapper) || isCovered || select.disabled || !hasChoice) return;

  const backdrop = createElement('div', { className: BACKDROP });
  const list = createElement('ul', {}, ...[...options].filter(isListed).map(createRow));
  const menu = createElement(
    'div',
    { className: 'custom-styled-dropdown-menu custom-dropdown-menu' },
    list,
  );
  menu.classList.toggle('small-menu', select.classList.contains('small-select'));
  group?.classList.add('dropdown-active');
  wrapper.append(backdrop, menu);

  const life = new AbortController();
  const close = () => {
    group?.classList.remove('dropdown-active');
    menu.classList.remove('visible');
    backdrop.remove();
    life.abort();
    setTimeout(() => menu.remove(), FADE_MS);
  };
  backdrop.addEventListener('mousedown', close);
  onCloseRequest(close, life.signal);
  list.addEventListener('click', (event) => handleClick(event, select, close));
  list.addEventListener('keydown', moveWithKeys);

  const place = () => placeMenu(menu, list, select);
  place();
  const { signal } = life;
  window.visualViewport?.addEventListener('resize', place, { signal });
  window.visualViewport?.addEventListener('resize', debounce(place, PANEL_SETTLES_MS), { signal });

  const selected = list.querySelector('.selected');
  selected?.scrollIntoView({ block: 'center' });
  const first = (selected ?? list).querySelector<HTMLElement>('.item-text') ?? menu;
  requestAnimationFrame(() => {
    if (signal.aborted) return;
    menu.classList.add('visible');
    holdFocus(menu, first, signal, select);
  });
}

/** Shows in the open menu, and at its next opening, whether an entry is switched on. */
export function showEntryState(
  select: HTMLSelectElement,
  { value, button }: { value: string; button: HTMLButtonElement },
  isEnabled: boolean,
): void {
  drawToggle(button, isEnabled);
  const option = [...select.options].find((candidate) => candidate.value === value);
  if (option) option.dataset.enabled = String(isEnabled);
}

function isListed(option: HTMLOptionElement): boolean {
  return !option.hidden && option.style.display !== 'none';
}

function createRow(option: HTMLOptionElement): HTMLLIElement {
  const { text, value, disabled, selected, dataset, style } = option;
  if (disabled) return createElement('li', { className: 'disabled' }, text);
  const button = createButton({ className: 'item-text', title: text }, text);
  button.style.color = style.color;
  if (selected) button.ariaCurrent = 'true';
  const row = createElement('li', { className: selected ? 'selected' : '' }, button);
  row.dataset.value = value;

  const actions = createElement('span', { className: 'item-actions' });
  if (dataset.toggleable === 'true') {
    const toggle = createButton({ className: 'item-action-btn toggle-btn' });
    drawToggle(toggle, dataset.enabled !== 'false');
    actions.append(toggle);
  }
  if (dataset.deletable === 'true') {
    const className = 'item-action-btn delete-btn';
    actions.append(createButton({ className, title: '删除' }, createIcon('delete')));
  }
  if (actions.hasChildNodes()) row.append(actions);
  return row;
}

function drawToggle(button: HTMLButtonElement, isEnabled: boolean): void {
  button.replaceChildren(createIcon(isEnabled ? 'toggleOn' : 'toggleOff'));
  button.title = isEnabled ? '点击禁用' : '点击启用';
  button.classList.toggle('is-disabled', !isEnabled);
}

function handleClick(event: MouseEvent, select: HTMLSelectElement, close: () => void): void {
  const target = event.target as Element;
  const value = target.closest('li')?.dataset.value;
  if (value === undefined) return;
  const button = target.closest<HTMLButtonElement>('.item-action-btn');
  if (!button) {
    close();
    select.value = value;
    select.dispatchEvent(new Event('change', { bubbles: true }));
    // The answer may have been to draw another select in its place.
    if (!select.isConnected)
      getShadowWrapper().querySelector<HTMLElement>(`#${select.id}`)?.focus();
    return;
  }
  event.stopPropagation();
  if (button.classList.contains('toggle-btn')) {
    report(select, { action: 'toggle', value, button });
  } else if (button.dataset.confirming) {
    close();
    report(select, { action: 'delete', value });
  } else {
    armBin(button);
  }
}

/** Only the last bin that was pressed waits for its second press. */
function armBin(button: HTMLButtonElement): void {
  const armed = button.closest('ul')?.querySelector<HTMLButtonElement>('[data-confirming]');
  if (armed) {
    delete armed.dataset.confirming;
    armed.title = '删除';
  }
  button.dataset.confirming = 'true';
  button.title = '确认删除';
}

function report(select: HTMLSelectElement, detail: DropdownAction): void {
  select.dispatchEvent(new CustomEvent('ao3-dropdown-action', { detail }));
}

/** As in the browser's own menus. */
function moveWithKeys(event: KeyboardEvent): void {
  const list = event.currentTarget as HTMLElement;
  const entries = [...list.querySelectorAll<HTMLElement>('.item-text')];
  const row = (event.target as Element).closest('li');
  const current = entries.findIndex((entry) => entry.parentElement === row);
  const next = {
    ArrowDown: current + 1,
    ArrowUp: current - 1,
    Home: 0,
    End: entries.length - 1,
  }[event.key];
  if (next === undefined) return;
  event.preventDefault();
  entries[next]?.focus();
}

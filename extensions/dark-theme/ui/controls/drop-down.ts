/*
 * Draws a bar that opens a list of options, for the pointer and for keys. The selection belongs to
 * the owner; the store keeps whether the list is open, the place that arrow keys have reached and
 * the function that ends the watch for outside presses. Each drawing puts the selected option
 * first and builds the key table for the open or the closed state, so handlers that change the
 * store ask for a redraw. The focus stays on the bar, which names the active item by its id.
 */
import { clamp } from '../../shared/numbers.ts';
import { getComponentContext, m } from '../tessaline/index.ts';
import type { Child } from '../tessaline/index.ts';
import { getControlId } from './control-id.ts';
import type { ControlProps } from './control-props.ts';
import { watchOutsidePresses } from './outside-presses.ts';

export interface DropDownOption<Id> {
  id: Id;
  content: Child;
}

export interface DropDownProps<Id> extends ControlProps {
  options: DropDownOption<Id>[];
  /** A stored value that no option offers any longer stands in the bar as it is. */
  selected: Id;
  onChange: (id: Id) => void;
}

interface DropDownStore {
  isOpen: boolean;
  /** The place in the list that arrow keys have reached. */
  activeIndex: number;
  unwatch?: () => void;
}

export function DropDown<Id>(props: DropDownProps<Id>): Child {
  const context = getComponentContext()!;
  const store = context.getStore<DropDownStore>({ isOpen: false, activeIndex: 0 });
  const previous = context.prev?.props as DropDownProps<Id> | undefined;
  // `activeIndex` is a place in the list and would point to another option once the ids change, so
  // an open list closes. No refresh is needed, as this drawing shows it closed already.
  if (store.isOpen && !haveSameIds(previous?.options ?? [], props.options)) close();
  context.onRemove(close);

  // The one in force comes first: there it lies under the bar.
  const selected = props.options.find(({ id }) => id === props.selected) ?? {
    id: props.selected,
    content: String(props.selected),
  };
  // With a, b, c and b selected, the list is b, a, c. Index 0 is always the selected option, and a
  // value that isn't offered makes the list one longer.
  const options = [selected, ...props.options.filter((option) => option !== selected)];
  const controlId = getControlId(context);
  const getItemId = (index: number) => `${controlId}-${index}`;

  function close(): void {
    store.isOpen = false;
    store.unwatch?.();
  }

  function closeAndDraw(): void {
    close();
    context.refresh();
  }

  function open(bar: Node): void {
    store.isOpen = true;
    store.activeIndex = 0;
    // The bar's parent is the root, which holds the list too, so a press on an item isn't taken
    // for one outside.
    store.unwatch = watchOutsidePresses(bar.parentNode!, closeAndDraw);
    context.refresh();
  }

  function choose({ id }: DropDownOption<Id>): void {
    // The list closes before the owner hears of the choice, so a redraw set off by `onChange`
    // finds it closed.
    closeAndDraw();
    props.onChange(id);
  }

  function chooseActive(): void {
    const option = options[store.activeIndex];
    // Enter or space on the option already in force just closes the list, without telling the
    // owner.
    if (!option || option === selected) closeAndDraw();
    else choose(option);
  }

  function move(step: number): void {
    // The ends don't wrap: among three options, ArrowDown at index 2 stays there.
    store.activeIndex = clamp(store.activeIndex + step, 0, options.length - 1);
    context.refresh();
    // The ids follow from the place alone and outlast a redraw, so the item can be looked up here.
    document.getElementById(getItemId(store.activeIndex))?.scrollIntoView({ block: 'nearest' });
  }

  // While closed, ArrowUp and Escape have no entry and keep what the browser does with them.
  const keys: Record<string, (bar: Node) => void> = store.isOpen
    ? {
        'ArrowDown': () => move(1),
        'ArrowUp': () => move(-1),
        'Enter': chooseActive,
        ' ': chooseActive,
        'Escape': closeAndDraw,
      }
    : { 'ArrowDown': open, 'Enter': open, ' ': open };

  function onKeyDown(event: KeyboardEvent & { currentTarget: Node }): void {
    // Tab is in neither table, so it closes the list and still moves the focus on.
    if (event.key === 'Tab' && store.isOpen) closeAndDraw();
    const act = keys[event.key];
    if (!act) return;
    // Only keys that act here lose their default; otherwise arrows and space would scroll the page
    // as well.
    event.preventDefault();
    act(event.currentTarget);
  }

  return m(
    'span',
    { class: ['dropdown', { 'dropdown--open': store.isOpen }, props.class] },
    m(
      'span',
      { 'class': 'dropdown__list', 'role': 'listbox', 'id': controlId, 'aria-label': props.label },
      ...options.map((option, index) =>
        m(
          'span',
          {
            'class': [
              'dropdown__list__item',
              {
                'dropdown__list__item--selected': option === selected,
                'dropdown__list__item--active': store.isOpen && index === store.activeIndex,
              },
              props.class,
            ],
            'role': 'option',
            'id': getItemId(index),
            'aria-selected': String(option === selected),
            'onclick': () => choose(option),
          },
          option.content,
        ),
      ),
    ),
    m(
      'span',
      {
        'class': 'dropdown__selected',
        'role': 'combobox',
        'tabindex': 0,
        'aria-label': props.label,
        'aria-expanded': String(store.isOpen),
        'aria-controls': controlId,
        'aria-activedescendant':
          store.isOpen && store.activeIndex > 0 && getItemId(store.activeIndex),
        'onclick': ({ currentTarget }: MouseEvent & { currentTarget: Node }) =>
          store.isOpen ? closeAndDraw() : open(currentTarget),
        'onkeydown': onKeyDown,
      },
      m('span', { class: 'dropdown__selected__text' }, selected.content),
    ),
  );
}

/**
 * Ids are compared place by place: another order counts as a change, new content under the same
 * ids doesn't.
 */
function haveSameIds<Id>(a: DropDownOption<Id>[], b: DropDownOption<Id>[]): boolean {
  return a.length === b.length && a.every(({ id }, index) => id === b[index]?.id);
}

/*
 * Draws a text box with a drop-down list, where the user picks an option or types another text.
 * The state holds what the drawing depends on; the store holds the elements and the watch for
 * outside presses. A click on an option, or Enter on a new option or a typed text, goes through
 * `finish`, which closes the list and reports the text. Escape, Tab and presses outside close it
 * without a report.
 */
import { clamp } from '../../shared/numbers.ts';
import { getComponentContext, m, useState } from '../tessaline/index.ts';
import type { Child } from '../tessaline/index.ts';
import { Button } from './button.ts';
import { getControlId } from './control-id.ts';
import type { ControlProps } from './control-props.ts';
import { watchOutsidePresses } from './outside-presses.ts';
import { TextBox } from './text-box.ts';
import { VirtualScroll } from './virtual-scroll.ts';

export interface SelectProps extends ControlProps {
  /** Need not be one of the options. */
  value: string;
  /** What the list shows for each value, in this order. */
  options: Record<string, Child>;
  /** Gets an option's value, or a text that was typed. */
  onChange: (value: string) => void;
}

interface SelectState {
  isExpanded: boolean;
  /** The option that the list scrolls to. */
  focusedIndex: number | null;
  /** Arrow keys went to that option, so Enter chooses it. */
  isReached: boolean;
}

interface SelectStore {
  root?: Element;
  textBox?: HTMLInputElement;
  unwatch?: () => void;
}

const MAX_UNSCROLLED_OPTIONS = 7;

/** A text box with a list of values; pages wrap it in `withState`. */
export function Select(props: SelectProps): Child {
  const { value, options, onChange, label } = props;
  const { state, setState } = useState<SelectState>({
    isExpanded: false,
    focusedIndex: null,
    isReached: false,
  });
  const { isExpanded, focusedIndex, isReached } = state;
  const context = getComponentContext()!;
  const store = context.getStore<SelectStore>();
  // The watch listens on the window and would outlive the control if it were removed with its list
  // open.
  context.onRemove(() => store.unwatch?.());
  const listId = getControlId(context);
  const getOptionId = (index: number) => `${listId}-${index}`;
  const values = Object.keys(options);
  // Null, not -1, so that `move` can fall back to the first option.
  const valueIndex = values.includes(value) ? values.indexOf(value) : null;

  function expand(target: number | null, isReachedByKey = false): void {
    // Typing and arrow keys come here with the list already open, and must not add a second watch.
    store.unwatch ??= watchOutsidePresses(store.root!, collapse);
    setState({ isExpanded: true, focusedIndex: target, isReached: isReachedByKey });
  }

  function collapse(): void {
    store.unwatch?.();
    // Lets the next `expand` start a new watch.
    store.unwatch = undefined;
    setState({ isExpanded: false, isReached: false });
  }

  function onInput(): void {
    const typed = store.textBox!.value.trim().toLowerCase();
    // An emptied box matches the first option, as any text starts with an empty one. The match is
    // only scrolled to: `isReached` becomes false, so Enter still takes the typed text.
    const match = values.findIndex((option) => option.toLowerCase().startsWith(typed));
    expand(match < 0 ? valueIndex : match);
  }

  function move(step: number): void {
    // The first arrow key only opens the list, at the value in force if that is an option.
    if (!isExpanded) return expand(valueIndex, valueIndex !== null);
    // An option that is merely in view gets marked first, without a step: after typing has found
    // index 4, Down gives 4, then 5. The ends hold, with no way round.
    const next = isReached ? focusedIndex! + step : (focusedIndex ?? 0);
    expand(clamp(next, 0, values.length - 1), true);
  }

  /** A blank text is no value. */
  function finish(text: string): void {
    // Leaving the box can fire its change event, which restores the old value. So the new text is
    // written only after this.
    store.textBox!.blur();
    collapse();
    const isValue = text.trim() !== '';
    store.textBox!.value = isValue ? text : value;
    if (isValue) onChange(text);
  }

  function chooseByKey(): void {
    // Choosing the option that is already in force closes the list and reports nothing.
    const isInForce = isReached && focusedIndex === valueIndex;
    if (isInForce) collapse();
    else finish(isReached ? values[focusedIndex!]! : store.textBox!.value);
  }

  // Escape has an entry only while the list is open; otherwise its default action is left alone.
  const keys: Record<string, () => void> = {
    ArrowDown: () => move(1),
    ArrowUp: () => move(-1),
    Enter: chooseByKey,
    ...(isExpanded && { Escape: collapse }),
  };

  const textBox = m(TextBox, {
    'class': 'select__textbox',
    value,
    'role': 'combobox',
    'aria-label': label,
    'aria-expanded': String(isExpanded),
    'aria-controls': listId,
    'aria-activedescendant': isReached && getOptionId(focusedIndex!),
    'onrender': (box: HTMLInputElement) => (store.textBox = box),
    'oninput': onInput,
    // A text that was left without Enter is not in force.
    'onchange': () => (store.textBox!.value = value),
    'onkeydown': (event: KeyboardEvent) => {
      // Tab has no entry in `keys`, so it closes the list and still moves the focus on.
      if (event.key === 'Tab' && isExpanded) collapse();
      const act = keys[event.key];
      if (!act) return;
      event.preventDefault();
      act();
    },
  });

  const list = m(VirtualScroll, {
    root: m('span', {
      'class': [
        'select__list',
        {
          'select__list--expanded': isExpanded,
          'select__list--short': values.length <= MAX_UNSCROLLED_OPTIONS,
        },
      ],
      'role': 'listbox',
      'id': listId,
      'aria-label': label,
    }),
    items: values.map((option, index) =>
      m(
        'span',
        {
          'class': [
            'select__option',
            { 'select__option--active': isReached && index === focusedIndex },
          ],
          'data': option,
          'role': 'option',
          'id': getOptionId(index),
          'aria-selected': String(option === value),
          'onclick': () => finish(option),
        },
        options[option],
      ),
    ),
    scrollToIndex: focusedIndex,
  });

  return m(
    'span',
    {
      class: ['select', { 'select--expanded': isExpanded }, props.class],
      // `expand` needs the root to tell where a press falls. If one on the button counted as
      // outside, it would close the list and the click would open it again.
      onrender: (root: Element) => (store.root = root),
    },
    m(
      'span',
      { class: 'select__line' },
      textBox,
      m(
        Button,
        {
          'class': 'select__expand',
          // Keys open the list from the text box.
          'tabindex': -1,
          'aria-label': label,
          'aria-expanded': String(isExpanded),
          'onclick': () => (isExpanded ? collapse() : expand(valueIndex)),
        },
        m('span', { class: 'select__expand__icon' }),
      ),
    ),
    list,
  );
}

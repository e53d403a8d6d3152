/*
 * Draws texts as boxes in a virtual list, with an empty box after the last one for adding another.
 * Each box notes its index when it renders. A change event bubbles up to the root, whose handler
 * looks up that index and reports a whole new list, which the caller holds.
 */
import { getComponentContext, m } from '../tessaline/index.ts';
import type { Child } from '../tessaline/index.ts';
import { changeList } from './change-list.ts';
import type { ControlProps } from './control-props.ts';
import { showText, TextBox } from './text-box.ts';
import { VirtualScroll } from './virtual-scroll.ts';

export interface TextListProps extends ControlProps {
  values: string[];
  placeholder: string;
  /** The box for a new text takes the focus, again after each text. */
  isFocused?: boolean;
  /** Gets the whole new list. */
  onChange: (values: string[]) => void;
}

export function TextList(props: TextListProps): Child {
  const { values, placeholder, isFocused, onChange, label } = props;
  const context = getComponentContext()!;
  // Weak keys let go of boxes that have left the page.
  const store = context.getStore({ indices: new WeakMap<EventTarget, number>() });
  const previous = context.prev?.props as TextListProps | undefined;
  // Due when `isFocused` turns on, or when the list grew while it was on, as from 2 texts to 3. An
  // edit or a removal does not move the focus.
  const isFocusDue = isFocused && (!previous?.isFocused || previous.values.length < values.length);
  context.onRender((root) => {
    if (isFocusDue) requestAnimationFrame(() => focusLastBox(root as Element));
  });

  function onBoxChange({ target }: Event): void {
    const index = store.indices.get(target!)!;
    const newValues = changeList(values, index, (target as HTMLInputElement).value.trim());
    if (newValues) onChange(newValues);
  }

  return m(VirtualScroll, {
    root: m('div', { class: ['text-list', props.class], onchange: onBoxChange }),
    items: [...values, ''].map((value, index) =>
      m(TextBox, {
        'class': 'text-list__textbox',
        value,
        placeholder,
        'aria-label': label,
        'onrender': (box: HTMLInputElement) => {
          store.indices.set(box, index);
          showText(box, value);
        },
      }),
    ),
    scrollToIndex: isFocusDue && previous ? values.length : null,
  });
}

function focusLastBox(root: Element): void {
  // Only rows that are drawn can be found here. After an added text the list is therefore scrolled
  // to `values.length`, the index of the empty box.
  const boxes = root.querySelectorAll<HTMLElement>('.text-list__textbox');
  boxes[boxes.length - 1]?.focus();
}

import { m } from '../tessaline/index.ts';
import type { Child, ElementProps } from '../tessaline/index.ts';

/** What isn't named here goes to the label element as it is. */
export interface CheckBoxProps extends ElementProps {
  checked: boolean;
  /** Hears the input's change event. */
  onchange?: (event: Event & { currentTarget: HTMLInputElement }) => void;
  /** Names a box without content to screen readers. */
  label?: string;
}

/** The children stand beside the mark, and a press on them counts too. */
export function CheckBox(props: CheckBoxProps, ...children: Child[]): Child {
  const { class: givenClass, checked, onchange, label, ...labelProps } = props;
  return m(
    'label',
    { ...labelProps, class: ['checkbox', givenClass] },
    m('input', {
      'class': 'checkbox__input',
      'type': 'checkbox',
      'aria-label': label,
      checked,
      onchange,
      // The attribute means nothing to a box that was pressed once.
      'onrender': (input: HTMLInputElement) => (input.checked = checked),
    }),
    m('span', { class: 'checkbox__checkmark' }),
    m('span', { class: 'checkbox__content' }, ...children),
  );
}

import { m } from '../tessaline/index.ts';
import type { Child, ClassValue } from '../tessaline/index.ts';
import { Button } from './button.ts';

export interface NavButtonProps {
  class?: ClassValue;
  onClick: () => void;
}

export function NavButton(props: NavButtonProps, ...children: Child[]): Child {
  return m(
    Button,
    {
      class: ['nav-button', props.class],
      // The second tap of a double tap may be meant for another button, which has gone with the first.
      onclick: ({ detail }: MouseEvent) => detail < 2 && props.onClick(),
    },
    m('span', { class: 'nav-button__content' }, ...children),
  );
}

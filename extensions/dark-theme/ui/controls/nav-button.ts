/*
 * Wraps its children in a styled `Button`. The handler reads `props.onClick` at the time of the
 * click and passes it no event.
 */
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
    { class: ['nav-button', props.class], onclick: () => props.onClick() },
    m('span', { class: 'nav-button__content' }, ...children),
  );
}

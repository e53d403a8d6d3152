/*
 * Draws a `Button` with an icon before its children. `onClick` is called without the click event,
 * so handlers can't depend on it.
 */
import { m } from '../tessaline/index.ts';
import type { Child } from '../tessaline/index.ts';
import { Button } from './button.ts';

export interface ResetButtonProps {
  onClick: () => void;
}

export function ResetButton({ onClick }: ResetButtonProps, ...children: Child[]): Child {
  return m(
    Button,
    { class: 'reset-button', onclick: () => onClick() },
    m(
      'span',
      { class: 'reset-button__content' },
      m('span', { class: 'reset-button__icon' }),
      ...children,
    ),
  );
}

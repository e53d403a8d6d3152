import { pressByKey } from '../controls/key-presses.ts';
import { m } from '../tessaline/index.ts';
import type { Child, ClassValue } from '../tessaline/index.ts';

interface CloseButtonProps {
  class?: ClassValue;
  onClick: () => void;
}

/** Closes the drawer that it stands in. Closed drawers are inert. */
export function CloseButton({ class: givenClass, onClick }: CloseButtonProps): Child {
  return m(
    'span',
    {
      'class': ['close-button', givenClass],
      'role': 'button',
      'tabindex': 0,
      'aria-label': 'Close',
      'onclick': onClick,
      'onkeydown': pressByKey,
    },
    '✕',
  );
}

/** Lets Escape close a drawer wherever the focus is, unless an open list or dialog takes the key. */
export function closeDrawersByEscape(): void {
  addEventListener('keydown', (event) => {
    if (event.key !== 'Escape' || event.defaultPrevented) return;
    const button = document.querySelector<HTMLElement>('.close-button:not([inert] *)');
    if (!button) return;
    event.preventDefault();
    button.click();
  });
}

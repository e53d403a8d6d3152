/*
 * Shows a modal question in the overlay, with an "OK" and usually a "Cancel" button. Clicks bubble
 * from the buttons to the overlay's listener, which closes the box through `onCancel`. While the
 * box is open it keeps the keyboard to itself, and on removal it gives the focus back to the
 * element that had it before.
 */
import { getComponentContext, m } from '../tessaline/index.ts';
import type { Child } from '../tessaline/index.ts';
import { Button } from './button.ts';
import { getControlId } from './control-id.ts';
import { Overlay } from './overlay.ts';

export interface MessageBoxProps {
  caption: string;
  /** `onCancel` follows. */
  onOK: () => void;
  /** Hides the box. Every click in the overlay calls it, the one on "OK" too. */
  onCancel: () => void;
  hideCancel?: boolean;
  /**
   * Picks the overlay to draw into; undefined means the default one.
   */
  portalKey?: unknown;
}

export function MessageBox(props: MessageBoxProps): Child {
  const { caption, onOK, onCancel, hideCancel, portalKey } = props;
  const context = getComponentContext()!;
  const store = context.getStore<{ focusedBefore?: Element | null }>();
  const captionId = getControlId(context);

  function onKeyDown(event: KeyboardEvent & { currentTarget: Element }): void {
    if (event.key !== 'Escape' && event.key !== 'Tab') return;
    // Keeps Tab from leaving the box by the browser's own focus order.
    event.preventDefault();
    if (event.key === 'Escape') onCancel();
    else focusNextButton(event.currentTarget);
  }

  // A click on "Cancel" calls `onCancel` twice, from the button and from the overlay, so a second
  // call must do no harm.
  return m(
    Overlay.Portal,
    { key: portalKey, onOuterClick: onCancel },
    m(
      'div',
      {
        'class': 'message-box',
        'role': 'alertdialog',
        'aria-modal': 'true',
        'aria-labelledby': captionId,
        'oncreate': (box: Element) => {
          // Has to be read before the focus moves, or the box would remember its own button.
          store.focusedBefore = document.activeElement;
          // The last one is "Cancel": a key that is still down confirms nothing.
          box.querySelector<HTMLElement>('button:last-child')!.focus();
        },
        'onremove': () => {
          if (store.focusedBefore instanceof HTMLElement) store.focusedBefore.focus();
        },
        'onkeydown': onKeyDown,
      },
      m('label', { class: 'message-box__caption', id: captionId }, caption),
      m(
        'div',
        { class: 'message-box__buttons' },
        m(Button, { class: 'message-box__button message-box__button-ok', onclick: onOK }, 'OK'),
        hideCancel
          ? null
          : m(
              Button,
              { class: 'message-box__button message-box__button-cancel', onclick: onCancel },
              'Cancel',
            ),
      ),
    ),
  );
}

/** With two buttons at most, forwards and backwards are the same. */
function focusNextButton(box: Element): void {
  const buttons = [...box.querySelectorAll('button')];
  // With "OK" alone there is no other button, and the focus stays.
  const next = buttons.find((button) => button !== document.activeElement);
  next?.focus();
}

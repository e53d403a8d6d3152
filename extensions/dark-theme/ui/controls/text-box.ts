import { isBeingTyped, m } from '../tessaline/index.ts';
import type { Child, ElementProps } from '../tessaline/index.ts';

/** All but `class` goes to the input as it is. */
export type TextBoxProps = ElementProps;

export function TextBox(props: TextBoxProps): Child {
  return m('input', {
    type: 'text',
    spellcheck: 'false',
    autocapitalize: 'none',
    ...props,
    class: ['textbox', props.class],
  });
}

/**
 * An input that was typed in no longer follows its `value` attribute. This sets what it shows, but
 * never under the user's hands.
 */
export function showText(box: HTMLInputElement, text: string): void {
  if (!isBeingTyped(box)) box.value = text;
}

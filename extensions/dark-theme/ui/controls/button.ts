import { m } from '../tessaline/index.ts';
import type { Child, ElementProps } from '../tessaline/index.ts';

/** All but `class` goes to the button element as it is: attributes and handlers. */
export type ButtonProps = ElementProps;

export function Button(props: ButtonProps, ...children: Child[]): Child {
  return m(
    'button',
    { ...props, class: ['button', props.class] },
    m('span', { class: 'button__wrapper' }, ...children),
  );
}

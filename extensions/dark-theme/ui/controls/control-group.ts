import { m } from '../tessaline/index.ts';
import type { Child, ClassValue } from '../tessaline/index.ts';

export interface ControlGroupProps {
  class?: ClassValue;
}

/** A control and, below it, what it does: its two children, in that order. */
export function ControlGroup(
  props: ControlGroupProps,
  control?: Child,
  description?: Child,
): Child {
  return m('span', { class: ['control-group', props.class] }, control, description);
}

ControlGroup.Control = (props: ControlGroupProps, ...children: Child[]): Child =>
  m('span', { class: ['control-group__control', props.class] }, ...children);

ControlGroup.Description = (props: ControlGroupProps, ...children: Child[]): Child =>
  m('span', { class: ['control-group__description', props.class] }, ...children);

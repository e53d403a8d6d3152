/*
 * Draws an on side and an off side as a radio group. The state comes from `checked`, and a click
 * on the inactive side reports the opposite. Only the active side can be reached with Tab.
 */
import { m } from '../tessaline/index.ts';
import type { Child } from '../tessaline/index.ts';
import type { ControlProps } from './control-props.ts';
import { chooseByArrows } from './key-presses.ts';

export interface ToggleProps extends ControlProps {
  checked: boolean;
  labelOn: string;
  labelOff: string;
  onChange?: (checked: boolean) => void;
}

export function Toggle(props: ToggleProps): Child {
  const { checked, labelOn, labelOff, onChange, label } = props;

  const drawSide = (side: 'on' | 'off', text: string) => {
    // Exactly one side is active: with `checked` false, "on" compares false with true, and "off"
    // false with false.
    const isActive = checked === (side === 'on');
    // The active side has no click handler, so choosing it again reports nothing.
    return m(
      'span',
      {
        'class': ['toggle__btn', `toggle__${side}`, { 'toggle__btn--active': isActive }],
        'role': 'radio',
        'aria-checked': String(isActive),
        'tabindex': isActive ? 0 : -1,
        'onclick': onChange && !isActive && (() => onChange(!checked)),
      },
      text,
    );
  };

  return m(
    'span',
    {
      'class': ['toggle', { 'toggle--checked': checked }, props.class],
      'role': 'radiogroup',
      'aria-label': label,
      'onkeydown': chooseByArrows,
    },
    drawSide('on', labelOn),
    drawSide('off', labelOff),
  );
}

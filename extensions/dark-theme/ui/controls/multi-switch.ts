/*
 * Draws options of equal width as a radio group with one highlight behind the selected one. The
 * caller keeps the value: a click only reports the option, and the next drawing moves the
 * highlight. Arrow keys take the same way, as `chooseByArrows` clicks the neighbouring radio.
 */
import { m } from '../tessaline/index.ts';
import type { Child } from '../tessaline/index.ts';
import type { ControlProps } from './control-props.ts';
import { chooseByArrows } from './key-presses.ts';

export interface MultiSwitchProps extends ControlProps {
  /** Texts that differ from each other. */
  options: string[];
  value: string;
  onChange: (value: string) => void;
}

/** The children stand after the options. */
export function MultiSwitch(props: MultiSwitchProps, ...children: Child[]): Child {
  const { options, value, onChange, label } = props;
  const width = 100 / options.length;
  // With four options and the third selected, it starts at 50% and is 25% wide. An unknown value
  // has index -1 and puts it at -25%.
  const highlight = {
    'inset-inline-start': `${options.indexOf(value) * width}%`,
    'inline-size': `${width}%`,
  };
  return m(
    'span',
    {
      'class': ['multi-switch', props.class],
      'role': 'radiogroup',
      'aria-label': label,
      'onkeydown': chooseByArrows,
    },
    m('span', { class: 'multi-switch__highlight', style: highlight }),
    ...options.map((option) => {
      const isSelected = option === value;
      return m(
        'span',
        {
          'class': ['multi-switch__option', { 'multi-switch__option--selected': isSelected }],
          'role': 'radio',
          'aria-checked': String(isSelected),
          'tabindex': isSelected ? 0 : -1,
          'onclick': !isSelected && (() => onChange(option)),
        },
        option,
      );
    }),
    ...children,
  );
}

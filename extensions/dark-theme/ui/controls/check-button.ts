/*
 * Lays out a check box with its label and a description in the two slots of a control group. It
 * keeps no state: the box shows the `checked` it is given, and a press only tells the owner.
 */
import { m } from '../tessaline/index.ts';
import type { Child } from '../tessaline/index.ts';
import { CheckBox } from './check-box.ts';
import { ControlGroup } from './control-group.ts';

export interface CheckButtonProps {
  checked: boolean;
  label: string;
  description: string;
  onChange: (checked: boolean) => void;
}

export function CheckButton(props: CheckButtonProps): Child {
  const { checked, label, description, onChange } = props;
  return m(
    ControlGroup,
    { class: 'check-button' },
    m(
      ControlGroup.Control,
      {},
      m(
        CheckBox,
        {
          class: 'check-button__checkbox',
          checked,
          // The owner gets the input's state after the press as a plain boolean.
          onchange: ({ currentTarget }) => onChange(currentTarget.checked),
        },
        label,
      ),
    ),
    m(ControlGroup.Description, { class: 'check-button__description' }, description),
  );
}

/*
 * Joins a drop-down of default, auto and custom with a colour picker, both for one string value.
 * The choice is stored nowhere: each drawing reads it from the value. Both controls report through
 * the same `onChange`, and the picker stays in the tree, only hidden, while the value is no valid
 * colour.
 */
import { getComponentContext, m } from '../tessaline/index.ts';
import type { Child } from '../tessaline/index.ts';
import { ColorPicker } from './color-picker.ts';
import type { ControlProps } from './control-props.ts';
import { DropDown } from './drop-down.ts';
import { isValidColor } from './hsb-color.ts';

export interface ColorDropDownProps extends ControlProps {
  /** Empty for the default, "auto", or a colour. */
  value: string;
  /** What a custom colour begins with. */
  colorSuggestion: string;
  hasDefaultOption?: boolean;
  hasAutoOption?: boolean;
  onChange: (value: string) => void;
  onReset: () => void;
}

type Choice = 'default' | 'auto' | 'custom';

export function ColorDropDown(props: ColorDropDownProps): Child {
  const { value, colorSuggestion, hasDefaultOption, hasAutoOption, onChange, label } = props;
  const context = getComponentContext()!;
  const previous = context.prev?.props as ColorDropDownProps | undefined;
  // Holds only for the redraw in which the value turns from default or auto to custom. The first
  // drawing has no previous props, so a control that starts with a colour doesn't open its picker.
  const isNewlyCustom =
    previous && getChoice(previous.value) !== 'custom' && getChoice(value) === 'custom';
  context.onRender((root) => {
    const picker = (root as Element).querySelector('.color-dropdown__picker');
    if (isNewlyCustom) ColorPicker.focus(picker!);
  });

  const options: { id: Choice; content: string; isOffered?: boolean }[] = [
    { id: 'default', content: 'Default', isOffered: hasDefaultOption },
    { id: 'auto', content: 'Auto', isOffered: hasAutoOption },
    { id: 'custom', content: 'Custom', isOffered: true },
  ];
  // Custom sends the suggested colour at once, which gives the picker a colour to start from.
  const values: Record<Choice, string> = { default: '', auto: 'auto', custom: colorSuggestion };

  return m(
    'span',
    { class: ['color-dropdown', props.class] },
    m(DropDown<Choice>, {
      class: 'color-dropdown__options',
      options: options.filter(({ isOffered }) => isOffered),
      selected: getChoice(value),
      onChange: (choice) => onChange(values[choice]),
      label,
    }),
    m(ColorPicker, {
      class: ['color-dropdown__picker', { 'color-dropdown__picker--hidden': !isValidColor(value) }],
      color: value,
      onChange,
      canReset: true,
      onReset: props.onReset,
      label,
    }),
  );
}

/**
 * Whatever is neither empty nor "auto" counts as custom, even a text that is no colour.
 */
function getChoice(value: string): Choice {
  if (value === '') return 'default';
  return value === 'auto' ? 'auto' : 'custom';
}

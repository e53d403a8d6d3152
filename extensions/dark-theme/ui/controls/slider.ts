/*
 * Draws a slider whose drag state lives in one gestures object, kept in the component's store
 * across drawings. Each drawing hands that object the current props and then reads the shown value
 * back from it, so the thumb can follow a drag before a step is settled. The position comes from
 * the raw shown value, while the text and the ARIA value use the nearest step.
 */
import { clamp, scale } from '../../shared/numbers.ts';
import { getComponentContext, m } from '../tessaline/index.ts';
import type { Child } from '../tessaline/index.ts';
import { SliderGestures } from './slider-gestures.ts';
import { stickToStep } from './stick-to-step.ts';

export interface SliderProps {
  value: number;
  min: number;
  max: number;
  step: number;
  formatValue: (value: number) => string;
  onChange: (value: number) => void;
  /** Gets what shows during a drag, not yet at a step. */
  onPreview?: (value: number) => void;
  /** Names the control to screen readers. */
  label?: string;
}

export function Slider(props: SliderProps): Child {
  const context = getComponentContext()!;
  const store = context.getStore<{ gestures?: SliderGestures }>();
  // Made once, at the component's first drawing. Its callback refreshes the component, so that a
  // drawing picks up what the gestures changed.
  const gestures = (store.gestures ??= new SliderGestures(props, () => context.refresh()));
  // The gestures object outlives a drawing. Without this it would go on using the limits and the
  // `onChange` of the first one.
  gestures.props = props;

  const { min, max, step, formatValue, label } = props;
  // A stored value may lie beyond what can be chosen here.
  const percent = clamp(scale(gestures.shownValue, min, max, 0, 100), 0, 100);
  // At a step of 5, a shown 72 is told as 70 while the thumb stands at 72.
  const value = stickToStep(gestures.shownValue, step);
  const text = formatValue(value);
  return m(
    'span',
    {
      'class': ['slider', { 'slider--active': gestures.isActive }],
      'role': 'slider',
      'tabindex': 0,
      'aria-label': label,
      'aria-valuemin': min,
      'aria-valuemax': max,
      'aria-valuenow': value,
      'aria-valuetext': text,
      'onmousedown': gestures.onPress,
      'ontouchstart': gestures.onPress,
      'onwheel': gestures.onWheel,
      'onkeydown': gestures.onKeyDown,
    },
    m(
      'span',
      { class: 'slider__track' },
      m('span', { class: 'slider__track__fill', style: { width: `${percent}%` } }),
    ),
    m(
      'span',
      { class: 'slider__thumb-wrapper' },
      m(
        'span',
        { class: 'slider__thumb', style: { left: `${percent}%` } },
        m(
          'span',
          { class: ['slider__thumb__value', { 'slider__thumb__value--flip': percent > 75 }] },
          text,
        ),
      ),
    ),
    m('span', { class: 'slider__value' }, text),
  );
}

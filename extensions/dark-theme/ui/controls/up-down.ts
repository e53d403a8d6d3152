/*
 * Draws a value as a track between two buttons, with a text that tells its distance from the
 * default. The buttons and the track report through the same function, which keeps the new value
 * at a step and within the bounds. The value itself stays with the caller.
 */
import { clamp, scale } from '../../shared/numbers.ts';
import { getLocalMessage } from '../services/local-message.ts';
import { m } from '../tessaline/index.ts';
import type { Child } from '../tessaline/index.ts';
import { Button } from './button.ts';
import { stickToStep } from './stick-to-step.ts';
import { Track } from './track.ts';

export interface UpDownProps {
  value: number;
  min: number;
  max: number;
  step: number;
  /** The value at which it says "off". */
  default: number;
  name: string;
  onChange: (value: number) => void;
}

export function UpDown(props: UpDownProps): Child {
  const { value, min, max, step, name, onChange } = props;
  // Clamping comes last, as rounding can pass a bound: at a step of 10 and a maximum of 95, 95
  // becomes 100 and is brought back to 95.
  const change = (next: number) => onChange(clamp(stickToStep(next, step), min, max));

  // At its bound a button only looks and reads as disabled. A click still reports, but clamping
  // gives the same value again.
  const drawButton = (direction: 'up' | 'down', sign: string, bound: number, next: number) =>
    m(
      Button,
      {
        'class': ['updown__button', { 'updown__button--disabled': value === bound }],
        'aria-label': `${name} ${sign}`,
        'aria-disabled': value === bound && 'true',
        'onclick': () => change(next),
      },
      m('span', { class: `updown__icon updown__icon-${direction}` }),
    );

  return m(
    'div',
    { class: 'updown' },
    m(
      'div',
      { class: 'updown__line' },
      drawButton('down', '−', min, value - step),
      m(Track, {
        value: clamp(scale(value, min, max, 0, 1), 0, 1),
        label: name,
        // A drag past the end of the track gives a fraction beyond 0 to 1, which `change` brings
        // back within the bounds.
        onChange: (fraction) => change(scale(fraction, 0, 1, min, max)),
      }),
      drawButton('up', '+', max, value + step),
    ),
    m('label', { 'class': 'updown__value-text', 'aria-live': 'polite' }, getValueText(props)),
  );
}

function getValueText({ value, default: neutral, step }: UpDownProps): string {
  if (value === neutral) return getLocalMessage('off').toLocaleLowerCase();
  // Clears the noise of the subtraction: 1.1 - 1 is 0.10000000000000009, which at a step of 0.1 is
  // told as "+0.1".
  const difference = stickToStep(Math.abs(value - neutral), step);
  return `${value > neutral ? '+' : '-'}${difference}`;
}

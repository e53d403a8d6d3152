/*
 * Draws two time inputs for the start and the end of a range. Each one reports its new time
 * together with the other's time from the props, so `onChange` gets a whole range. The boxes are
 * filled at each render, but not while they have the focus, so a drawing cannot overwrite a time
 * that is being typed.
 */
import { to24HTime, toLong24HTime } from '../services/time-text.ts';
import { m } from '../tessaline/index.ts';
import type { Child } from '../tessaline/index.ts';
import { TextBox } from './text-box.ts';

export interface TimeRangePickerProps {
  /** Times such as "9:00" or "18:00". */
  startTime: string;
  endTime: string;
  onChange: (range: [start: string, end: string]) => void;
}

export function TimeRangePicker({ startTime, endTime, onChange }: TimeRangePickerProps): Child {
  return m(
    'span',
    { class: 'time-range-picker' },
    drawTimeBox('start', startTime, '18:00', 'Start', (time) => onChange([time, endTime])),
    drawTimeBox('end', endTime, '09:00', 'End', (time) => onChange([startTime, time])),
  );
}

function drawTimeBox(
  end: 'start' | 'end',
  time: string,
  placeholder: string,
  label: string,
  onChange: (time: string) => void,
): Child {
  // A time input accepts only two-digit hours: it would stay empty for "9:00" and needs "09:00".
  const show = (box: HTMLInputElement) => (box.value = toLong24HTime(time));
  // Firefox reports a change at the first Backspace, while a new time is still to be typed.
  const report = ({ value }: HTMLInputElement) => value && onChange(to24HTime(value));
  return m(TextBox, {
    'class': `time-range-picker__input time-range-picker__input--${end}`,
    'type': 'time',
    placeholder,
    'aria-label': label,
    'onrender': (box: HTMLInputElement) => box === document.activeElement || show(box),
    'onchange': ({ currentTarget }: Event & { currentTarget: HTMLInputElement }) =>
      report(currentTarget),
    'onblur': ({ currentTarget }: Event & { currentTarget: HTMLInputElement }) =>
      currentTarget.value || show(currentTarget),
    'onkeydown': ({ key, currentTarget }: KeyboardEvent & { currentTarget: HTMLInputElement }) => {
      if (key !== 'Enter') return;
      // An empty box reports nothing here, and the blur that follows puts the time from the props
      // back into it.
      report(currentTarget);
      currentTarget.blur();
    },
  });
}

/*
 * Takes a latitude or a longitude as text. When the text changes it is parsed within the limit of
 * its coordinate, written back in the common format and handed to the owner as a number or null.
 */
import type { LocationRecord } from '../../shared/settings.ts';
import { formatCoordinate, parseCoordinate } from '../services/coordinates.ts';
import { getLocalMessage } from '../services/local-message.ts';
import { m } from '../tessaline/index.ts';
import type { Child, ClassValue } from '../tessaline/index.ts';
import { TextBox } from './text-box.ts';

export interface CoordinateBoxProps {
  class?: ClassValue;
  coordinate: keyof LocationRecord;
  /** Counts only when the box is created. Then it shows what was typed last. */
  degrees: number | null;
  onChange: (degrees: number | null) => void;
}

/** Degrees to either side. */
const limits: Record<keyof LocationRecord, number> = { latitude: 90, longitude: 180 };

export function CoordinateBox(props: CoordinateBoxProps): Child {
  const { coordinate, degrees, onChange } = props;
  const name = getLocalMessage(coordinate);
  return m(TextBox, {
    'class': props.class,
    'placeholder': name,
    'aria-label': name,
    'enterkeyhint': 'done',
    'oncreate': (box: HTMLInputElement) => (box.value = formatCoordinate(degrees)),
    'onchange': ({ currentTarget: box }: Event & { currentTarget: HTMLInputElement }) => {
      // The limit is 90 for a latitude and 180 for a longitude. A null result goes on to the
      // formatter and the owner alike, so the box and the owner work from the same value.
      const newDegrees = parseCoordinate(box.value, limits[coordinate]);
      box.value = formatCoordinate(newDegrees);
      onChange(newDegrees);
    },
    'onkeydown': ({ key, currentTarget }: KeyboardEvent & { currentTarget: HTMLElement }) => {
      // Leaving an edited box fires its change event, so Enter takes the same path as a press
      // elsewhere.
      if (key === 'Enter') currentTarget.blur();
    },
  });
}

/*
 * Draws a labelled bar filled to a fraction, which can be dragged if `onChange` is given. During a
 * drag the fill's width is set on the element itself, without a refresh, and the fraction is kept
 * in the store for drawings that happen meanwhile. Only the release reports a value.
 */
import { getComponentContext, m } from '../tessaline/index.ts';
import type { Child } from '../tessaline/index.ts';
import { followPointer, type PointerPlace } from './follow-pointer.ts';

export interface TrackProps {
  /** From 0 to 1. */
  value: number;
  label: string;
  /** Makes the track one to press and drag on. */
  onChange?: (value: number) => void;
}

export function Track({ value, label, onChange }: TrackProps): Child {
  // A drawing amid a drag leaves what it shows.
  const store = getComponentContext()!.getStore<{ dragged: number | null }>({ dragged: null });

  function onPress(press: MouseEvent & { currentTarget: HTMLElement }): void {
    // One drag at a time, and only with the main button, whose number is 0.
    if (store.dragged !== null || press.button > 0) return;
    const track = press.currentTarget;
    const fill = track.querySelector<HTMLElement>('.track__value')!;
    const { left, width } = track.getBoundingClientRect();
    // Not bounded: with left 100 and width 200, a pointer at 350 gives 1.25. Whoever gets the
    // value has to clamp it.
    const getValue = ({ clientX }: PointerPlace) => (clientX - left) / width;
    const show = (shown: number) => {
      store.dragged = shown;
      fill.style.width = `${shown * 100}%`;
    };
    const end = () => {
      store.dragged = null;
      track.classList.remove('track--active');
    };

    track.classList.add('track--active');
    show(getValue(press));
    followPointer(press, {
      move: (place) => show(getValue(place)),
      up(place) {
        // Ends the drag before reporting, so that a drawing set off by `onChange` shows the new
        // value and not the dragged one.
        end();
        onChange!(getValue(place));
      },
      cancel() {
        // `show` marks a drag again, so `end` has to come after it.
        show(value);
        end();
      },
    });
  }

  return m(
    'span',
    {
      class: ['track', { 'track--clickable': onChange, 'track--active': store.dragged !== null }],
      onmousedown: onChange && onPress,
    },
    m('span', { class: 'track__value', style: { width: `${(store.dragged ?? value) * 100}%` } }),
    m('label', { class: 'track__label' }, label),
  );
}

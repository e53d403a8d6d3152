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
  // A drawing amid a drag leaves its mark alone.
  const store = getComponentContext()!.getStore({ isActive: false });

  function onPress(press: MouseEvent & { currentTarget: HTMLElement }): void {
    if (store.isActive || press.button > 0) return;
    const track = press.currentTarget;
    const fill = track.querySelector<HTMLElement>('.track__value')!;
    const { left, width } = track.getBoundingClientRect();
    const getValue = ({ clientX }: PointerPlace) => (clientX - left) / width;
    const show = (shown: number) => (fill.style.width = `${shown * 100}%`);
    const setActive = (isActive: boolean) => {
      store.isActive = isActive;
      track.classList.toggle('track--active', isActive);
    };

    setActive(true);
    show(getValue(press));
    followPointer(press, {
      move: (place) => show(getValue(place)),
      up(place) {
        setActive(false);
        onChange!(getValue(place));
      },
      cancel() {
        show(value);
        setActive(false);
      },
    });
  }

  return m(
    'span',
    {
      class: ['track', { 'track--clickable': onChange, 'track--active': store.isActive }],
      onmousedown: onChange && onPress,
    },
    m('span', { class: 'track__value', style: { width: `${value * 100}%` } }),
    m('label', { class: 'track__label' }, label),
  );
}

/*
 * Picks a colour by pointer from a square of saturation and brightness and a strip of hues. A
 * press on either begins a drag: places become colours that are stored and drawn, previewed to the
 * owner on the way and reported at the end. The canvases are painted after a drawing, and only if
 * they are visible and what they show is out of date.
 */
import { clamp } from '../../shared/numbers.ts';
import { hslToString } from '../../shared/colors/format.ts';
import { parseColorWithCache } from '../../shared/colors/parse.ts';
import { throttle } from '../../shared/throttle.ts';
import { isElementHidden } from '../services/element-visibility.ts';
import { getComponentContext, m } from '../tessaline/index.ts';
import type { Child } from '../tessaline/index.ts';
import { followPointer, getPressPlace, startsDrag } from './follow-pointer.ts';
import type { PointerPlace } from './follow-pointer.ts';
import { renderHue, renderSB } from './hsb-canvas.ts';
import { hsbToString, rgbToHSB } from './hsb-color.ts';
import type { HSBColor } from './hsb-color.ts';

export interface HSBPickerProps {
  /** A valid colour. */
  color: string;
  /** Gets "#rrggbb" when a drag ends. */
  onChange: (color: string) => void;
  /** Gets it all along a drag. */
  onColorPreview: (color: string) => void;
}

interface HSBPickerStore {
  /** What the picker shows. Greys and black keep their hue here, which their text can't carry. */
  activeHSB?: HSBColor;
  /** The hue that the square is painted with. */
  paintedHue?: number;
  isStripPainted?: boolean;
}

type Press = (MouseEvent | TouchEvent) & { currentTarget: Element };
/** Reads a colour from a place within an area, both coordinates from 0 to 1. */
type PickColor = (x: number, y: number, color: HSBColor) => HSBColor;

/**
 * A quarter across and a quarter down gives saturation 0.25 and brightness 0.75, with the hue left
 * alone.
 */
const pickSaturationAndBrightness: PickColor = (x, y, { h }) => ({ h, s: x, b: 1 - y });
const pickHue: PickColor = (_x, y, color) => ({ ...color, h: y * 360 });

export function HSBPicker({ color, onChange, onColorPreview }: HSBPickerProps): Child {
  const context = getComponentContext()!;
  const store = context.getStore<HSBPickerStore>();
  const previous = context.prev?.props as HSBPickerProps | undefined;
  const ownColor = store.activeHSB && hsbToString(store.activeHSB);
  // The prop is taken over only if it is new and isn't the text of the colour shown already. A
  // grey picked at hue 200 comes back from the owner as a text with hue 0, and reading it would
  // throw the hue cursor to the top.
  if (!store.activeHSB || (color !== previous?.color && color !== ownColor)) {
    store.activeHSB = rgbToHSB(parseColorWithCache(color)!);
  }
  // The handlers of this drawing hold on to this colour while `show` replaces the stored one. So a
  // drag in the square keeps the hue it began with, and a cancelled drag can go back.
  const active = store.activeHSB;

  const startDrag = (pick: PickColor) => (press: Press) => {
    if (!startsDrag(press)) return;
    if (!('changedTouches' in press)) press.preventDefault(); // selects no text
    // Measured once, at the press: all places of the drag are read against this rectangle.
    const { left, top, width, height } = press.currentTarget.getBoundingClientRect();
    const show = (hsb: HSBColor) => {
      store.activeHSB = hsb;
      context.refresh();
      return hsbToString(hsb);
    };
    // A pointer that leaves the area counts as on its edge. With left 100 and width 200, a
    // `clientX` of 150 gives 0.25, and 350 gives 1 instead of 1.25.
    const choose = ({ clientX, clientY }: PointerPlace) =>
      show(
        pick(clamp((clientX - left) / width, 0, 1), clamp((clientY - top) / height, 0, 1), active),
      );
    // The cursor jumps to the press at once, but the owner hears nothing until the pointer moves
    // or lets go.
    choose(getPressPlace(press));
    // The square is painted anew for each hue.
    const move = throttle((place: PointerPlace) => onColorPreview(choose(place)));
    followPointer(press, {
      move,
      up(place) {
        // Drops a move that the throttle may still hold, so that no older place is previewed after
        // the final colour.
        move.cancel();
        onChange(choose(place));
      },
      cancel() {
        move.cancel();
        // Puts the colour from before the drag back into the store and the owner's preview;
        // `onChange` isn't called.
        onColorPreview(show(active));
      },
    });
  };

  const handlers = (pick: PickColor) => ({
    onmousedown: startDrag(pick),
    ontouchstart: startDrag(pick),
  });

  return m(
    'span',
    { class: 'hsb-picker' },
    m(
      'span',
      { class: 'hsb-picker__sb-container', ...handlers(pickSaturationAndBrightness) },
      m('canvas', {
        class: 'hsb-picker__sb-canvas',
        onrender(canvas: HTMLCanvasElement) {
          // A hidden canvas isn't marked as painted, so a later drawing that finds it visible
          // paints it. Changes of saturation or brightness alone move only the cursor.
          if (isElementHidden(canvas) || store.paintedHue === active.h) return;
          renderSB(active.h, canvas);
          store.paintedHue = active.h;
        },
      }),
      m('span', {
        class: 'hsb-picker__sb-cursor',
        style: {
          'background-color': hsbToString(active),
          'left': `${active.s * 100}%`,
          'top': `${(1 - active.b) * 100}%`,
        },
      }),
    ),
    m(
      'span',
      { class: 'hsb-picker__hue-container', ...handlers(pickHue) },
      m('canvas', {
        class: 'hsb-picker__hue-canvas',
        onrender(canvas: HTMLCanvasElement) {
          // The strip looks the same for all colours, so once is enough.
          if (isElementHidden(canvas) || store.isStripPainted) return;
          renderHue(canvas);
          store.isStripPainted = true;
        },
      }),
      m('span', {
        class: 'hsb-picker__hue-cursor',
        style: {
          'background-color': hslToString({ h: active.h, s: 1, l: 0.5 }),
          'left': '0',
          'top': `${(active.h / 360) * 100}%`,
        },
      }),
    ),
  );
}

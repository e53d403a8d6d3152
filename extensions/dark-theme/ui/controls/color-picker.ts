/*
 * Shows a colour as a text box with a swatch, and an HSB picker beside them for the pointer. The
 * colour belongs to the owner: a typed text goes out on Enter, a dragged colour when the drag
 * ends. Previews along a drag are written straight into the box and the swatch, without a redraw.
 * The store keeps those elements and whether the picker is open; opening starts a watch for
 * outside presses, which closing or removal ends.
 */
import { getComponentContext, m } from '../tessaline/index.ts';
import type { Child } from '../tessaline/index.ts';
import type { ControlProps } from './control-props.ts';
import { isValidColor, toHexColor } from './hsb-color.ts';
import { HSBPicker } from './hsb-picker.ts';
import { pressByKey } from './key-presses.ts';
import { watchOutsidePresses } from './outside-presses.ts';
import { showText, TextBox } from './text-box.ts';

export interface ColorPickerProps extends ControlProps {
  /** May be no colour at all: then the box is empty. */
  color: string;
  /** Gets "#rrggbb". */
  onChange: (color: string) => void;
  canReset?: boolean;
  onReset?: () => void;
}

interface ColorPickerStore {
  isFocused: boolean;
  root?: Element;
  textBox?: HTMLInputElement;
  preview?: HTMLElement;
  unwatch?: () => void;
}

/**
 * Finds the `open` of a picker by its root element. The keys are weak, so an entry doesn't keep a
 * removed element in memory.
 */
const colorPickerFocuses = new WeakMap<Node, () => void>();

export function ColorPicker(props: ColorPickerProps): Child {
  const context = getComponentContext()!;
  const store = context.getStore<ColorPickerStore>({ isFocused: false });
  const isValid = isValidColor(props.color);
  const shownColor = isValid ? props.color : '';
  context.onRemove(() => store.unwatch?.());

  function open(): void {
    // Focus, the swatch and `ColorPicker.focus` can all lead here. A second watch would overwrite
    // the function that ends the first.
    if (store.isFocused) return;
    store.isFocused = true;
    store.unwatch = watchOutsidePresses(store.root!, close);
    context.refresh();
  }

  function close(): void {
    if (!store.isFocused) return;
    store.isFocused = false;
    store.unwatch?.();
    context.refresh();
  }

  function preview(color: string): void {
    // The blur comes before the new value: leaving an edited box fires its change event, whose
    // handler shows the old colour again.
    store.textBox!.blur();
    store.textBox!.value = color;
    store.preview!.style.background = color || 'transparent';
  }

  function commitText(): void {
    // A text that is no colour falls back to the one in force: "reddish" sends `props.color`
    // again, while "#abc" sends "#aabbcc".
    const color = toHexColor(store.textBox!.value) ?? props.color;
    props.onChange(color);
    close();
    // `props.color` may be no colour either, and then the box is emptied.
    preview(isValidColor(color) ? color : '');
  }

  function reset(): void {
    props.onReset?.();
    close();
  }

  const textBox = m(TextBox, {
    'class': 'color-picker__input',
    'aria-label': props.label,
    'onrender': (box: HTMLInputElement) => {
      store.textBox = box;
      showText(box, shownColor);
    },
    'onfocus': open,
    'onkeydown': ({ key }: KeyboardEvent) => {
      if (key === 'Enter') commitText();
      if (key === 'Escape') close();
    },
    // A text that was left without Enter is not in force.
    'onchange': () => showText(store.textBox!, shownColor),
  });

  return m(
    'span',
    {
      class: ['color-picker', { 'color-picker--focused': store.isFocused }, props.class],
      onrender: (root: Element) => {
        // `open` needs this element for its watch, so it can run only after the first drawing.
        store.root = root;
        colorPickerFocuses.set(root, open);
      },
      onfocusout: ({ relatedTarget }: FocusEvent) => {
        // There is no `relatedTarget` when the focus goes nowhere, as after the blur in `preview`.
        // The picker has to stay open then, or a drag would close it.
        if (relatedTarget && !store.root!.contains(relatedTarget as Node)) close();
      },
    },
    m(
      'span',
      { class: 'color-picker__wrapper' },
      m(
        'span',
        { class: 'color-picker__textbox-line' },
        textBox,
        m('span', {
          class: 'color-picker__preview',
          onclick: () => (store.isFocused ? close() : open()),
          onrender: (swatch: HTMLElement) => {
            store.preview = swatch;
            swatch.style.background = shownColor || 'transparent';
          },
        }),
        props.canReset
          ? m('span', {
              'class': 'color-picker__reset',
              'role': 'button',
              'tabindex': 0,
              'aria-label': 'Reset',
              'onclick': reset,
              'onkeydown': pressByKey,
            })
          : null,
      ),
      isValid
        ? m(
            'span',
            // For the pointer alone: keys and screen readers have the text.
            { 'class': 'color-picker__hsb-line', 'aria-hidden': 'true' },
            m(HSBPicker, { color: props.color, onChange: props.onChange, onColorPreview: preview }),
          )
        : null,
    ),
  );
}

/** Opens the picker whose root element this is. */
ColorPicker.focus = function focusColorPicker(root: Node): void {
  // A node that is no picker's root is passed over silently.
  colorPickerFocuses.get(root)?.();
};

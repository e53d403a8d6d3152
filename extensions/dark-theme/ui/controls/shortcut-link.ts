import { getComponentContext, m } from '../tessaline/index.ts';
import type { Child, ClassValue } from '../tessaline/index.ts';
import {
  formatCombination,
  getPressedKeys,
  isCompleteCombination,
  noKeys,
  releaseKey,
} from './key-combination.ts';

export interface ShortcutLinkProps {
  commandName: string;
  /** The shortcuts in force by command name. */
  shortcuts: Record<string, string>;
  /** Words the link for a shortcut, or for none. */
  textTemplate: (shortcut: string | null | undefined) => string;
  /** Gives the shortcut that is in force then, or null. */
  onSetShortcut: (shortcut: string) => Promise<string | null>;
  class?: ClassValue;
}

interface ShortcutLinkStore {
  text: string;
  /** Ends the listening for keys. Stays until the page has set the shortcut. */
  capture: AbortController | null;
}

/** Shows a command's shortcut; after a click it takes the keys for a new one. */
export function ShortcutLink(props: ShortcutLinkProps): Child {
  const { commandName, shortcuts, textTemplate, onSetShortcut } = props;
  const context = getComponentContext()!;
  const shortcut = shortcuts[commandName];
  const store = context.getStore<ShortcutLinkStore>({
    text: textTemplate(shortcut),
    capture: null,
  });
  context.onRemove(() => store.capture?.abort());

  function show(text: string): void {
    store.text = text || '...⌨';
    context.refresh();
  }

  function endCapture(text: string): void {
    store.capture?.abort();
    store.capture = null;
    show(text);
  }

  function startCapture(link: HTMLElement): void {
    if (store.capture) return;
    store.capture = new AbortController();
    const textBefore = store.text;
    const cancel = () => endCapture(textBefore);
    let keys = noKeys;
    const options = { capture: true, signal: store.capture.signal };

    function onKeyDown(event: KeyboardEvent): void {
      const isPlain = !event.ctrlKey && !event.altKey && !event.metaKey;
      // Without a way out nobody could leave by keys.
      if (event.key === 'Tab' && isPlain) return cancel();
      event.preventDefault();
      if (event.key === 'Escape' && isPlain) return cancel();
      keys = getPressedKeys(event);
      show(formatCombination(keys));
      if (isCompleteCombination(keys)) void setShortcut(formatCombination(keys));
    }

    async function setShortcut(combination: string): Promise<void> {
      store.capture?.abort();
      link.blur();
      const newShortcut = await onSetShortcut(combination).catch((error) => {
        console.error(error);
        return shortcut;
      });
      // No new record comes for this, and the link may be made anew from the one in hand.
      shortcuts[commandName] = newShortcut ?? '';
      endCapture(textTemplate(newShortcut));
    }

    window.addEventListener('keydown', onKeyDown, options);
    window.addEventListener(
      'keyup',
      ({ key }) => {
        keys = releaseKey(keys, key);
        show(formatCombination(keys));
      },
      options,
    );
    window.addEventListener('blur', cancel, options);
    show('');
  }

  return m(
    'a',
    {
      class: [
        'shortcut',
        { 'shortcut--set': shortcut, 'shortcut--edit': store.capture },
        props.class,
      ],
      href: '#',
      onclick: (event: MouseEvent & { currentTarget: HTMLElement }) => {
        event.preventDefault();
        startCapture(event.currentTarget);
      },
    },
    store.text,
  );
}

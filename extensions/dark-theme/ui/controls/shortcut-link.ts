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
  /** Of the latest drawing. */
  shortcuts: Record<string, string>;
  /** The keys that are held, as the link shows them. */
  heldKeys: string;
  /** Ends the listening for keys. Stays until the page has set the shortcut. */
  capture: AbortController | null;
}

/** Shows a command's shortcut; after a click it takes the keys for a new one. */
export function ShortcutLink(props: ShortcutLinkProps): Child {
  const { commandName, shortcuts, textTemplate, onSetShortcut } = props;
  const context = getComponentContext()!;
  const store = context.getStore<ShortcutLinkStore>({ shortcuts, heldKeys: '', capture: null });
  store.shortcuts = shortcuts;
  const shortcut = shortcuts[commandName];
  context.onRemove(() => store.capture?.abort());

  function show(heldKeys: string): void {
    store.heldKeys = heldKeys || '...⌨';
    context.refresh();
  }

  function endCapture(): void {
    store.capture?.abort();
    store.capture = null;
    context.refresh();
  }

  function startCapture(link: HTMLElement): void {
    if (store.capture) return;
    store.capture = new AbortController();
    let keys = noKeys;
    const options = { capture: true, signal: store.capture.signal };

    function onKeyDown(event: KeyboardEvent): void {
      const isPlain = !event.ctrlKey && !event.altKey && !event.metaKey;
      // Without a way out nobody could leave by keys.
      if (event.key === 'Tab' && isPlain) return endCapture();
      event.preventDefault();
      if (event.key === 'Escape' && isPlain) return endCapture();
      keys = getPressedKeys(event);
      show(formatCombination(keys));
      if (isCompleteCombination(keys)) void setShortcut(formatCombination(keys));
    }

    async function setShortcut(combination: string): Promise<void> {
      store.capture?.abort();
      link.blur();
      try {
        // No new record comes for this: the one in hand serves all links to the command.
        store.shortcuts[commandName] = (await onSetShortcut(combination)) ?? '';
      } catch (error) {
        console.error(error);
      }
      endCapture();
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
    window.addEventListener('blur', endCapture, options);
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
    store.capture ? store.heldKeys : textTemplate(shortcut),
  );
}

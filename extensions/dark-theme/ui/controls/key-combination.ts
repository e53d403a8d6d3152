/** The keys that are held down while a shortcut is chosen. */
export interface KeyCombination {
  ctrl: boolean;
  alt: boolean;
  command: boolean;
  shift: boolean;
  /** As shortcuts name it; null for a key that they don't know. */
  key: string | null;
}

type KeyPress = Pick<KeyboardEvent, 'key' | 'code' | 'ctrlKey' | 'altKey' | 'metaKey' | 'shiftKey'>;

export const noKeys: KeyCombination = {
  ctrl: false,
  alt: false,
  command: false,
  shift: false,
  key: null,
};

export function getPressedKeys(press: KeyPress): KeyCombination {
  return {
    ctrl: press.ctrlKey,
    alt: press.altKey,
    command: press.metaKey,
    shift: press.shiftKey,
    key: getKeyName(press),
  };
}

function getKeyName({ key, code }: KeyPress): string | null {
  if (key === '.') return 'Period';
  if (key === ',') return 'Comma';
  const [, digit] = /^Digit(\d)$/.exec(code) ?? [];
  if (digit) return digit;
  const [, letter] = /^Key([A-Z])$/.exec(code) ?? [];
  if (!letter) return null;
  // Where the key types another script, its place on the keyboard names it.
  return /^[a-z]$/i.test(key) ? key.toUpperCase() : letter;
}

const modifiers: Record<string, Exclude<keyof KeyCombination, 'key'>> = {
  Control: 'ctrl',
  Alt: 'alt',
  Meta: 'command',
  Shift: 'shift',
};

export function releaseKey(keys: KeyCombination, released: string): KeyCombination {
  const modifier = modifiers[released];
  return modifier ? { ...keys, [modifier]: false } : { ...keys, key: null };
}

export function isCompleteCombination({ ctrl, alt, command, shift, key }: KeyCombination): boolean {
  return key !== null && (ctrl || alt || command || shift);
}

/** Such as "Ctrl+Shift+K", or "Ctrl+" while more is to come. */
export function formatCombination({ ctrl, alt, command, shift, key }: KeyCombination): string {
  const system = command ? 'Command+' : '';
  return `${ctrl ? 'Ctrl+' : ''}${alt ? 'Alt+' : system}${shift ? 'Shift+' : ''}${key ?? ''}`;
}

import { interfaceLayer } from '../core/page-state.ts';

/** Stores what a field holds; false refuses it. */
export type SaveText = (text: string) => boolean | void;

const BUTTON = '.settings-action-button-inline';
const SAVE_TEXT = '保存';
const SAVED_TEXT = '✓';
const SAVED_MARK_MS = 1000;

/** By the buttons of their fields. */
const savers = new WeakMap<Element, () => boolean>();

/** Has the field saved by its button, and whenever it is left. */
export function keepSaved(
  field: HTMLInputElement,
  button: HTMLButtonElement,
  save: SaveText,
): void {
  savers.set(button, () => save(field.value) !== false);
}

/**
 * Nothing that somebody typed is lost: a field is saved when the reader leaves it, with Enter, for
 * another control, or with the whole page. A text that was only looked at is not stored again: another
 * page may have changed it meanwhile.
 */
export function saveFieldsOnLeaving(panel: HTMLElement): void {
  /** Has taken the focus from its field, as if it were about to be pressed. */
  let expected: HTMLButtonElement | undefined;
  let isEnterPressed = false;
  let textAtFocus = '';

  function save(button: HTMLButtonElement, isAskedFor: boolean): void {
    expected = undefined;
    const isSaved = savers.get(button)?.();
    if (isSaved && isAskedFor && button.textContent === SAVE_TEXT) showSavedMark(button);
  }

  panel.addEventListener('focusin', ({ target }) => {
    if (isTextField(target)) textAtFocus = target.value;
  });

  panel.addEventListener('focusout', ({ target, relatedTarget }) => {
    if (expected && target === expected) save(expected, false);
    if (!isTextField(target)) return;
    const hasToSave = target.value !== textAtFocus || isEnterPressed || 'standIn' in target.dataset;
    const button = getButtonOf(target);
    if (!hasToSave || !button) return;
    if (relatedTarget === button) expected = button;
    else save(button, isEnterPressed);
  });

  panel.addEventListener('keydown', ({ key, isComposing, target }) => {
    // Leaving the field also takes the on-screen keyboard away.
    if (key !== 'Enter' || isComposing || !isTextField(target)) return;
    if (target instanceof HTMLTextAreaElement) return;
    isEnterPressed = true;
    target.blur();
    isEnterPressed = false;
  });

  panel.addEventListener('click', ({ target }) => {
    const button = (target as Element).closest<HTMLButtonElement>(BUTTON);
    if (button) save(button, true);
  });

  document.addEventListener('visibilitychange', () => {
    if (document.hidden) saveOpenField();
  });
  window.addEventListener('pagehide', saveOpenField);
}

/**
 * Saves the field in which the reader is typing, by taking the focus from it. To be called before
 * fields are replaced: one that is removed with the focus reports nothing.
 */
export function saveOpenField(): void {
  const focused = interfaceLayer.shadowRoot?.activeElement;
  if (isTextField(focused) || focused?.matches(BUTTON)) (focused as HTMLElement).blur();
}

/** Whether new values would take something from the reader: a text in work, or the "✓". */
export function isFieldInUse(panel: HTMLElement): boolean {
  const buttons = [...panel.querySelectorAll(BUTTON)];
  return (
    isTextField(interfaceLayer.shadowRoot?.activeElement) ||
    buttons.some((button) => button.textContent === SAVED_TEXT)
  );
}

function isTextField(target: unknown): target is HTMLInputElement | HTMLTextAreaElement {
  return target instanceof Element && target.matches('textarea, input:not([type="checkbox"])');
}

function getButtonOf(field: Element): HTMLButtonElement | undefined {
  return field.closest('.input-wrapper')?.querySelector<HTMLButtonElement>(BUTTON) ?? undefined;
}

function showSavedMark(button: HTMLButtonElement): void {
  button.disabled = true;
  button.textContent = SAVED_TEXT;
  const wrapper = button.closest('.input-wrapper');
  const restore = () => {
    button.disabled = false;
    button.textContent = SAVE_TEXT;
    wrapper?.removeEventListener('input', restore);
    clearTimeout(timer);
  };
  const timer = setTimeout(restore, SAVED_MARK_MS);
  // What is typed meanwhile is not saved yet.
  wrapper?.addEventListener('input', restore);
}

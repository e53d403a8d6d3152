import { interfaceLayer } from '../core/page-state.ts';

const BUTTON = '.settings-action-button-inline';
const SAVE_TEXT = '保存';
const SAVED_TEXT = '✓';
const SAVED_MARK_MS = 1000;

/**
 * Nothing that somebody typed is lost: a field's own button is pressed when the reader leaves the
 * field, with Enter, for another control, or with the whole page. A text that was only looked at is
 * not stored again: another page may have changed it meanwhile.
 */
export function saveFieldsOnLeaving(panel: HTMLElement): void {
  /** Has taken the focus from its field, as if it were about to be pressed. */
  let expected: HTMLButtonElement | undefined;
  let isEnterPressed = false;
  let textAtFocus = '';

  panel.addEventListener('focusin', ({ target }) => {
    if (isTextField(target)) textAtFocus = target.value;
  });

  panel.addEventListener('focusout', ({ target, relatedTarget }) => {
    if (expected && target === expected) {
      expected.click();
      return;
    }
    if (!isTextField(target)) return;
    const hasToSave = target.value !== textAtFocus || isEnterPressed || 'standIn' in target.dataset;
    if (!hasToSave) return;
    const button = getButtonOf(target);
    if (button && relatedTarget === button) expected = button;
    else button?.click();
  });

  panel.addEventListener('keydown', ({ key, isComposing, target }) => {
    // Leaving the field also takes the on-screen keyboard away.
    if (key !== 'Enter' || isComposing || !isTextField(target)) return;
    if (target instanceof HTMLTextAreaElement) return;
    isEnterPressed = true;
    target.blur();
    isEnterPressed = false;
  });

  panel.addEventListener('click', (event) => {
    const button = (event.target as Element).closest<HTMLButtonElement>(BUTTON);
    if (button === expected) expected = undefined;
    // The button's own listeners ran before; one that refuses the text prevents the default action.
    const isAccepted = button?.textContent === SAVE_TEXT && !event.defaultPrevented;
    if (isAccepted && (event.isTrusted || isEnterPressed)) showSavedMark(button);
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
  // A disabled button could not save what is typed meanwhile.
  wrapper?.addEventListener('input', restore);
}

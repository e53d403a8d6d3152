/** What the dialogs of the online glossaries have in common. */
import { createElement } from '../../core/create-element.ts';
import { createIcon } from '../../core/icons.ts';
import { askToConfirm } from '../confirm-dialog.ts';

/** A dialog's header can be a search field. */
export function createSearchField(id: string): { box: HTMLElement; input: HTMLInputElement } {
  const input = createElement('input', {
    id,
    type: 'text',
    ariaLabel: '搜索',
    enterKeyHint: 'search',
    autocapitalize: 'none',
    autocomplete: 'off',
    spellcheck: false,
  });
  input.addEventListener('keydown', ({ key, isComposing }) => {
    // The search has run already; this takes the on-screen keyboard away.
    if (key === 'Enter' && !isComposing) input.blur();
  });
  return {
    box: createElement('div', { className: 'search-box' }, input, createIcon('search')),
    input,
  };
}

export function createSpinner(): SVGSVGElement {
  const icon = createIcon('spinner');
  icon.classList.add('spinner');
  return icon;
}

export function createLoadingMark(): HTMLElement {
  return createElement('div', { className: 'loading-mark' }, createSpinner());
}

/** A line in place of what could not be shown. */
export function createMessage(text: string): HTMLElement {
  return createElement('p', { className: 'lib-error-text' }, text);
}

export function openInNewTab(address: string): void {
  window.open(address, '_blank', 'noopener');
}

export async function showNotice(text: string): Promise<void> {
  await askToConfirm(text, { singleButton: true, confirmText: '确认' });
}

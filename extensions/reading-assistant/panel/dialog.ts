import { createButton, createElement } from '../core/create-element.ts';
import { onCloseRequest } from './close-requests.ts';
import { holdFocus } from './focus.ts';
import { getShadowWrapper } from './shadow-layer.ts';

export interface DialogOptions {
  /** While an element with this id is open, no second one opens. */
  overlayId: string;
  modalId: string;
  /** The heading; also what a screen reader calls the dialog. */
  title: string;
  /** In place of the heading alone. */
  header?: Node[];
  body: Node[];
  bodyId?: string;
  bodyClass?: string;
  buttons: DialogButton[];
  /** Style sheet of this dialog alone. */
  styles?: string;
  /** After the dialog was closed by a press beside it, by Escape or by going back. */
  onDismiss?: () => void;
}

export interface DialogButton {
  id?: string;
  text: string;
  /** "cancel" leads out; "confirm", "merge" … act. */
  role: string;
  /** A button closes nothing by itself. */
  press: (dialog: Dialog, button: HTMLButtonElement) => void;
}

export interface Dialog {
  modal: HTMLElement;
  /** Scrolls between header and buttons; can also be filled later. */
  body: HTMLElement;
  /** Ends when the dialog closes, in whatever way: for listeners that live as long as it. */
  signal: AbortSignal;
  close: () => void;
}

/** Opens a dialog over the panel; gives nothing when that dialog is open already. */
export function openDialog(options: DialogOptions): Dialog | undefined {
  const wrapper = getShadowWrapper();
  if (wrapper.querySelector(`#${options.overlayId}`)) return undefined;

  const { bodyId = '', bodyClass = 'ao3-modal-body ao3-custom-scrollbar' } = options;
  const body = createElement('div', { id: bodyId, className: bodyClass }, ...options.body);
  const footer = createElement('div', { className: 'ao3-modal-footer' });
  const modal = createModal(options, body, footer);
  const overlay = createElement(
    'div',
    { id: options.overlayId, className: 'ao3-overlay' },
    ...(options.styles ? [createElement('style', {}, options.styles)] : []),
    modal,
  );
  const life = new AbortController();
  const close = () => {
    overlay.remove();
    life.abort();
  };
  const dialog: Dialog = { modal, body, signal: life.signal, close };
  footer.append(...options.buttons.map((button) => createFooterButton(button, dialog)));
  wrapper.append(overlay);

  const dismiss = () => {
    close();
    options.onDismiss?.();
  };
  onPressBeside(overlay, dismiss);
  onCloseRequest(dismiss, life.signal);
  holdFocus(modal, modal, life.signal);
  return dialog;
}

function createModal(
  { modalId, title, header = [createElement('h3', {}, title)] }: DialogOptions,
  ...parts: HTMLElement[]
): HTMLElement {
  return createElement(
    'div',
    {
      id: modalId,
      className: 'ao3-modal',
      role: 'dialog',
      ariaModal: 'true',
      ariaLabel: title,
      tabIndex: -1,
    },
    createElement('div', { className: 'ao3-modal-header' }, ...header),
    ...parts,
  );
}

function createFooterButton(
  { id = '', text, role, press }: DialogButton,
  dialog: Dialog,
): HTMLButtonElement {
  const button = createButton({ id, className: `ao3-modal-btn ${role}` }, text);
  button.addEventListener('click', () => press(dialog, button));
  return button;
}

/** A drag that only ends beside the dialog, as when text is selected, is no press beside it. */
function onPressBeside(overlay: HTMLElement, dismiss: () => void): void {
  let startedBeside = false;
  overlay.addEventListener('pointerdown', ({ target }) => (startedBeside = target === overlay));
  overlay.addEventListener('click', ({ target }) => {
    if (startedBeside && target === overlay) dismiss();
  });
}

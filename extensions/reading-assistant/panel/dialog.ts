import { onCloseRequest } from './close-requests.ts';
import { createButton, createElement } from './create-element.ts';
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
  press: (dialog: Dialog) => void;
}

export interface Dialog {
  overlay: HTMLElement;
  modal: HTMLElement;
  /** Ends when the dialog closes, in whatever way: for listeners that live as long as it. */
  signal: AbortSignal;
  close: () => void;
}

/** Opens a dialog over the panel; gives nothing when that dialog is open already. */
export function openDialog(options: DialogOptions): Dialog | undefined {
  const wrapper = getShadowWrapper();
  if (wrapper.querySelector(`#${options.overlayId}`)) return undefined;

  const modal = createElement('div', {
    id: options.modalId,
    className: 'ao3-modal',
    role: 'dialog',
    ariaModal: 'true',
    ariaLabel: options.title,
    tabIndex: -1,
  });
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
  const dialog: Dialog = { overlay, modal, signal: life.signal, close };
  modal.append(...createParts(options, dialog));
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

function createParts(options: DialogOptions, dialog: Dialog): HTMLElement[] {
  const { title, header = [createElement('h3', {}, title)], body, buttons } = options;
  const { bodyId = '', bodyClass = 'ao3-modal-body ao3-custom-scrollbar' } = options;
  return [
    createElement('div', { className: 'ao3-modal-header' }, ...header),
    createElement('div', { id: bodyId, className: bodyClass }, ...body),
    createElement(
      'div',
      { className: 'ao3-modal-footer' },
      ...buttons.map(({ id = '', text, role, press }) => {
        const button = createButton({ id, className: `ao3-modal-btn ${role}` }, text);
        button.addEventListener('click', () => press(dialog));
        return button;
      }),
    ),
  ];
}

/** A drag that only ends beside the dialog, as when text is selected, is no press beside it. */
function onPressBeside(overlay: HTMLElement, dismiss: () => void): void {
  let startedBeside = false;
  overlay.addEventListener('pointerdown', ({ target }) => (startedBeside = target === overlay));
  overlay.addEventListener('click', ({ target }) => {
    if (startedBeside && target === overlay) dismiss();
  });
}

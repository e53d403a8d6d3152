import { createElement } from '../core/create-element.ts';
import { openDialog, type DialogButton } from './dialog.ts';

export interface ConfirmOptions {
  textAlign?: 'left' | 'center';
  /** Indents the first line of each paragraph by two characters. */
  useTextIndent?: boolean;
  /** A notice, which has nothing to cancel. */
  singleButton?: boolean;
  confirmText?: string;
  /** Adds "不再显示". */
  showNeverAgain?: boolean;
  modalClass?: string;
}

/**
 * Asks the reader, or tells them something. Rejects when they cancel, when they leave the dialog in
 * another way, and when another question is open.
 */
export function showCustomConfirm(
  message: string,
  title = '提示',
  options: ConfirmOptions = {},
): Promise<true | 'never_again'> {
  const { textAlign = 'left', useTextIndent = false, confirmText = '确定', modalClass } = options;
  return new Promise((resolve, reject) => {
    const createAnswer = (text: string, role: string, answer: () => void): DialogButton => ({
      text,
      role,
      press({ close }) {
        close();
        answer();
      },
    });
    const cancel = createAnswer('取消', 'cancel', () => reject(new Error('User cancelled.')));
    const neverAgain = createAnswer('不再显示', 'never-again', () => resolve('never_again'));
    const confirm = createAnswer(confirmText, 'confirm', () => resolve(true));
    const question = options.showNeverAgain ? [cancel, neverAgain, confirm] : [cancel, confirm];

    const dialog = openDialog({
      overlayId: 'ao3-custom-confirm-overlay',
      modalId: 'ao3-custom-confirm-modal',
      title,
      body: message.split('\n').map((line) => createElement('p', {}, line)),
      bodyClass: `ao3-custom-confirm-body ${textAlign} ${useTextIndent ? 'with-indent' : ''}`,
      buttons: options.singleButton ? [confirm] : question,
      onDismiss: () => reject(new Error('User cancelled by clicking overlay.')),
    });
    if (!dialog) reject(new Error('已有提示框正在显示中。'));
    else if (modalClass) dialog.modal.classList.add(modalClass);
  });
}

/** A short question to which every other answer than "yes" is a "no". */
export async function askToConfirm(question: string, options?: ConfirmOptions): Promise<boolean> {
  try {
    const answer = await showCustomConfirm(question, '提示', { textAlign: 'center', ...options });
    return answer === true;
  } catch {
    return false;
  }
}

/** `what` is a name and a kind: "Night 模板". */
export function askToDelete(what: string): Promise<boolean> {
  return askToConfirm(`您确定要删除 ${what}吗？\n\n注意：此操作无法撤销。`);
}

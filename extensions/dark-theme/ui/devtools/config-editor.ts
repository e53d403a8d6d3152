/*
 * Draws a text editor over a draft, with an error line and buttons for those actions that the
 * caller passed. Apply goes through the editor's own submit, and a failure ends up in the error
 * line. Reset and Delete first ask in a message box and act only on its OK. The error text is kept
 * in the component's store, so each change of it asks for a refresh.
 */
import { DEVELOPER_GUIDE_URL, SUPPORT_EMAIL } from '../../shared/build-constants.ts';
import { Button } from '../controls/button.ts';
import { useMessageBox } from '../controls/use-message-box.ts';
import type { Draft } from '../drafts.ts';
import { outsideLink } from '../services/outside-link.ts';
import { getComponentContext, m } from '../tessaline/index.ts';
import type { Child } from '../tessaline/index.ts';
import { useTextEditor } from '../text-editor.ts';

export interface ConfigEditorProps {
  /** Where the text comes from: a new record brings its text into the editor. */
  record: object;
  text: string;
  draft: Draft;
  /** Fails with what is wrong with the text. Like the other two, without it there is no button. */
  apply?: (text: string) => Promise<void>;
  reset?: () => void;
  delete?: () => void;
}

export function ConfigEditor(props: ConfigEditorProps): Child {
  // `delete` is a reserved word and cannot name a variable.
  const { record, text, draft, apply, reset, delete: remove } = props;
  const context = getComponentContext()!;
  const store = context.getStore({ errorText: '' });
  const editor = useTextEditor(draft);
  const { show, messageBox } = useMessageBox();

  function setErrorText(errorText: string): void {
    store.errorText = errorText;
    context.refresh();
  }

  // Catches every failure, so the button can ignore the promise. An earlier error stays visible
  // until the new attempt has ended.
  async function submit(): Promise<void> {
    try {
      // `apply` is there, as the button that leads here is drawn only with it.
      await editor.submit(apply!);
      setErrorText('');
    } catch (error) {
      // What is thrown need not be an `Error`: a plain string is shown as it is.
      setErrorText(error instanceof Error ? error.message : String(error));
    }
  }

  const askToReset = () =>
    show({
      caption:
        'Are you sure you want to remove the current changes? You cannot restore them later.',
      // The error was about the text that is now given up, so it is cleared too.
      onOK: () => {
        editor.release();
        reset!();
        setErrorText('');
      },
    });
  const askToDelete = () =>
    show({
      caption: 'Are you sure you want to delete the fix?',
      onOK: () => {
        // Without this, what was typed would outlive the fix it belongs to.
        draft.drop();
        remove!();
      },
    });

  return m(
    'div',
    { class: 'config-editor' },
    editor.draw(record, text, { 'aria-label': 'Fixes', 'onkeydown': onKeyDown }),
    m('span', { class: 'error-text', role: 'alert' }, store.errorText),
    m(
      'div',
      { class: 'buttons' },
      remove ? m(Button, { onclick: askToDelete }, 'Delete') : null,
      reset ? m(Button, { onclick: askToReset }, 'Reset changes') : null,
      apply ? m(Button, { class: 'button--apply', onclick: () => void submit() }, 'Apply') : null,
    ),
    m(
      'p',
      { class: 'description' },
      'Read about this tool ',
      m('a', outsideLink(DEVELOPER_GUIDE_URL), m('b', null, 'here')),
      '. If a ',
      m('b', null, 'popular'),
      ' website looks incorrect e-mail to ',
      m('b', null, SUPPORT_EMAIL),
    ),
    messageBox,
  );
}

/**
 * Tab puts in four spaces, and so does Shift+Tab, whose key is "Tab" as well.
 */
function onKeyDown(event: KeyboardEvent & { currentTarget: HTMLElement }): void {
  // As Tab belongs to the text, keys need another way out of it.
  if (event.key === 'Escape') event.currentTarget.blur();
  if (event.key !== 'Tab') return;
  // Otherwise the browser would also move the focus to the next control.
  event.preventDefault();
  // Unlike `setRangeText` it can be undone.
  document.execCommand('insertText', false, ' '.repeat(4));
}

import { Button } from '../controls/button.ts';
import { Overlay } from '../controls/overlay.ts';
import { useMessageBox } from '../controls/use-message-box.ts';
import { PageHeader } from '../page-header.ts';
import type { PageBodyProps } from '../page-props.ts';
import { getComponentContext, m } from '../tessaline/index.ts';
import type { Child } from '../tessaline/index.ts';
import { useTextEditor } from '../text-editor.ts';
import { findEditedTheme, putStylesheet, type EditedTheme } from './edited-theme.ts';

const example = `* {
    background-color: #234 !important;
    color: #cba !important;
}`;

export function Body({ data, actions }: PageBodyProps): Child {
  const store = getComponentContext()!.getStore<{ edited?: EditedTheme }>();
  const editor = useTextEditor();
  const { show, messageBox } = useMessageBox(editor.focus);
  // What is typed for one site must not be stored for the next.
  if (!editor.isTyped || !store.edited) store.edited = findEditedTheme(data);
  const { title, customTheme, stylesheet } = store.edited;

  function save(text: string): void {
    if (customTheme) {
      const customThemes = putStylesheet(data.settings.customThemes, customTheme, text);
      actions.changeSettings({ customThemes });
    } else actions.setTheme({ stylesheet: text });
  }

  const askToReset = () =>
    show({
      caption: 'Are you sure you want to remove current changes? You cannot restore them later.',
      onOK: () => {
        editor.release();
        save('');
      },
    });

  return m(
    'body',
    null,
    m(PageHeader, { title: 'CSS Editor' }),
    m(
      'main',
      null,
      m('label', { class: 'sub-title' }, title),
      editor.draw(data, stylesheet, {
        'aria-label': 'CSS',
        'placeholder': example,
        'oncreate': (area: HTMLTextAreaElement) => area.focus(),
      }),
      m(
        'div',
        { class: 'buttons' },
        m(Button, { onclick: askToReset }, 'Reset changes'),
        m(Button, { class: 'button--apply', onclick: () => void editor.submit(save) }, 'Apply'),
      ),
      messageBox,
    ),
    m(Overlay),
  );
}

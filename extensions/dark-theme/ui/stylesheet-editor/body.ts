/*
 * Draws the page for editing the CSS of one theme, either a site's own or the one for all
 * websites. The theme being edited is kept in the component's store between drawings, apart from
 * the one the settings give now, and the draft belongs to the kept one. Apply and reset both end
 * in save, which writes to the custom themes or to the global theme.
 */
import { Button } from '../controls/button.ts';
import { Overlay } from '../controls/overlay.ts';
import { useMessageBox } from '../controls/use-message-box.ts';
import { Draft } from '../drafts.ts';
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

interface EditorProps extends PageBodyProps {
  /** Whose theme is edited, with blanks between them; empty for all websites. */
  sites: string;
}

export function Body(props: EditorProps): Child {
  return m(
    'body',
    null,
    m(PageHeader, { title: 'CSS Editor' }),
    m(StylesheetEditor, { ...props, key: props.sites }),
    m(Overlay),
  );
}

function StylesheetEditor({ data, actions, sites }: EditorProps): Child {
  const store = getComponentContext()!.getStore<{ edited?: EditedTheme }>();
  // Say a draft is typed for "a.com" and its theme is then deleted. This now gives "All websites",
  // but the stored theme stays a.com's while the draft has text, so saving brings that theme back.
  const current = findEditedTheme(data.settings, sites);
  // What is typed for a site's own theme must not go to all websites when that theme is gone.
  if (!store.edited || getDraft(store.edited).text === null) store.edited = current;
  const { title, customTheme } = store.edited;
  const editor = useTextEditor(getDraft(store.edited));
  const { show, messageBox } = useMessageBox(editor.focus);

  function save(text: string): void {
    if (customTheme) {
      // Built on the custom themes of the latest drawing, so changes made elsewhere since the
      // editing began are kept.
      const customThemes = putStylesheet(data.settings.customThemes, customTheme, text);
      actions.changeSettings({ customThemes });
    } else actions.setTheme({ stylesheet: text });
  }

  const askToReset = () =>
    show({
      caption: 'Are you sure you want to remove current changes? You cannot restore them later.',
      onOK: () => {
        editor.release();
        // Empties the style sheet; a site's own theme stays in the list with its other values.
        save('');
      },
    });

  return m(
    'main',
    null,
    m('label', { class: 'sub-title' }, title),
    editor.draw(data, current.stylesheet, {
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
  );
}

/**
 * Named by the theme's address list, or by undefined for all websites, so drafts of different
 * themes are told apart.
 */
function getDraft({ customTheme }: EditedTheme): Draft {
  return new Draft('stylesheet', customTheme?.url);
}

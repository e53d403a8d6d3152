/*
 * Opens a text editor on a template's style sheet and stores the result. The template is looked up
 * once at opening and handed on to the save step. A protected template is left as it is: the
 * edited styles go into a new template, which becomes the current one.
 */
import { createElement } from '../../core/create-element.ts';
import { CUSTOM_EVENTS, raiseEvent } from '../../core/custom-events.ts';
import type { ExportFormat, ExportTemplate } from '../../tools/export/default-templates.ts';
import { ExportTemplateStore } from '../../tools/export/template-store.ts';
import { askToConfirm } from '../confirm-dialog.ts';
import { openDialog } from '../dialog.ts';
import styles from './export-style-dialog.css';

/** Edits the style sheet of a template; the format's first one stands in for one that is gone. */
export function openExportStyleModal(format: ExportFormat, templateId: string): void {
  const store = ExportTemplateStore[format];
  // The assertion relies on each store holding at least one template.
  const template = store.getProfile(templateId) ?? store.getAllProfiles()[0]!;
  openEditor(template.css, (css) => saveStyles(format, template, css));
}

/**
 * css is the stored text that edits are measured against, while typed is what the field starts
 * with. They differ only when the editor is opened again after a dismissal.
 */
function openEditor(css: string, save: (css: string) => void, typed = css): void {
  const editor = createElement('textarea', {
    id: 'es-textarea',
    className: 'style-editor-textarea ao3-custom-scrollbar',
    ariaLabel: '样式编辑',
    spellcheck: false,
    autocapitalize: 'none',
    autocorrect: false,
    value: typed,
  });
  /** A tap beside the dialog happens easily. */
  async function confirmLoss(): Promise<void> {
    // Unchanged text needs no question. If the reader refuses to lose the changes, a new editor
    // opens with their text, still compared with the stored css, so a second dismissal asks again.
    if (editor.value === css || (await askToConfirm('样式尚未保存，确定要放弃修改吗？'))) return;
    openEditor(css, save, editor.value);
  }
  openDialog({
    overlayId: 'ao3-export-style-overlay',
    modalId: 'ao3-export-style-modal',
    title: '样式编辑',
    body: [editor],
    styles,
    buttons: [
      { id: 'es-btn-cancel', text: '关闭', role: 'cancel', press: ({ close }) => close() },
      {
        id: 'es-btn-confirm',
        text: '确认',
        role: 'confirm',
        press({ close }) {
          // Confirming unchanged text saves nothing, so merely looking at a protected template
          // makes no copy of it.
          if (editor.value !== css) save(editor.value);
          close();
        },
      },
    ],
    onDismiss: () => void confirmLoss(),
  });
}

function saveStyles(format: ExportFormat, template: ExportTemplate, css: string): void {
  const store = ExportTemplateStore[format];
  if (!template.isProtected) {
    store.saveProfile({ ...template, css });
    return;
  }
  // The next page load restores the built-in template, and would undo the reader's work.
  const id = store.createProfile();
  // Only css is taken from the editor; the id and the other fields stay as createProfile made
  // them. The new id is made current before the event goes out, so that a listener reading it
  // finds the new template.
  store.saveProfile({ ...store.getProfile(id)!, css });
  store.setCurrentId(id);
  raiseEvent(CUSTOM_EVENTS.PANEL_STATE_SYNC);
}

import { CUSTOM_EVENTS, raiseEvent } from '../../core/custom-events.ts';
import type { ExportFormat, ExportTemplate } from '../../tools/export/default-templates.ts';
import { ExportTemplateStore } from '../../tools/export/template-store.ts';
import { createElement } from '../../core/create-element.ts';
import { openDialog } from '../dialog.ts';
import styles from './export-style-dialog.css';

/** Edits the style sheet of a template. */
export function openExportStyleModal(format: ExportFormat, templateId: string): void {
  const template = ExportTemplateStore.getTemplate(format, templateId);
  if (!template) return;
  const editor = createElement('textarea', {
    id: 'es-textarea',
    className: 'style-editor-textarea ao3-custom-scrollbar',
    ariaLabel: '样式编辑',
    spellcheck: false,
    autocapitalize: 'none',
    autocorrect: false,
    value: template.css,
  });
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
          saveStyles(format, template, editor.value);
          close();
        },
      },
    ],
  });
}

function saveStyles(format: ExportFormat, template: ExportTemplate, css: string): void {
  if (css === template.css) return;
  if (template.isProtected) {
    // The next page load restores the built-in template, and would undo the reader's work.
    ExportTemplateStore.createTemplate(format, css);
    raiseEvent(CUSTOM_EVENTS.PANEL_STATE_SYNC);
  } else {
    ExportTemplateStore.saveTemplate(format, { ...template, css });
  }
}

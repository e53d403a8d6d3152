/*
 * Guards the start of an export and lets the reader choose its formats. An export runs when a work
 * is open and at least one format is stored; with none stored, the reader is asked first and may
 * go on to the dialog. The dialog saves the choice and tells the panel, but starts no export
 * itself, so the reader has to press export again.
 */
import { createElement } from '../../core/create-element.ts';
import { CUSTOM_EVENTS, raiseEvent } from '../../core/custom-events.ts';
import { notifyAndLog } from '../../core/logged-request.ts';
import { EXPORT_FORMATS } from '../../tools/export/default-templates.ts';
import { ExportEngine } from '../../tools/export/export-engine.ts';
import { exportFormats } from '../../tools/export/template-settings.ts';
import { hasOpenWork } from '../../tools/export/work-page-reader.ts';
import { askToConfirm } from '../confirm-dialog.ts';
import { openDialog } from '../dialog.ts';

/** Exports the open work, or asks for formats when none is chosen. */
export async function exportOpenWork(): Promise<void> {
  if (!hasOpenWork()) return notifyAndLog('当前页面没有可导出的作品。', '导出失败', 'error');
  if (exportFormats.read().length > 0) return ExportEngine.executeExport();
  const question = '请先在“格式选择”中勾选需要导出的格式。';
  if (await askToConfirm(question)) openExportFormatModal();
}

/** Chooses the formats that one export writes. */
export function openExportFormatModal(): void {
  const chosen = exportFormats.read();
  // Keeps each format beside its checkbox, so that confirming can read the boxes without searching
  // the page.
  const rows = EXPORT_FORMATS.map((format) => {
    const box = createElement('input', {
      type: 'checkbox',
      value: format,
      checked: chosen.includes(format),
    });
    const className = 'export-format-item';
    return { format, box, row: createElement('label', { className }, box, format.toUpperCase()) };
  });
  openDialog({
    overlayId: 'ao3-export-format-overlay',
    modalId: 'ao3-export-format-modal',
    title: '导出格式选择',
    body: rows.map(({ row }) => row),
    buttons: [
      { id: 'ef-btn-cancel', text: '关闭', role: 'cancel', press: ({ close }) => close() },
      {
        id: 'ef-btn-confirm',
        text: '确认',
        role: 'confirm',
        press({ close }) {
          // The saved list follows the order of EXPORT_FORMATS, whatever order the boxes were
          // ticked in. With no box ticked an empty list is saved, which is the case exportOpenWork
          // asks about.
          exportFormats.save(rows.filter(({ box }) => box.checked).map(({ format }) => format));
          raiseEvent(CUSTOM_EVENTS.PANEL_STATE_SYNC);
          close();
        },
      },
    ],
  });
}

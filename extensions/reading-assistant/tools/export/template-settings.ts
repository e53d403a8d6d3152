import { Setting } from '../../core/setting.ts';
import { flag, listOf, mapOf, oneOf, record, text } from '../../core/value-guards.ts';
import { EXPORT_FORMATS, type ExportFormat } from './default-templates.ts';

const templates = listOf(record({ id: text, css: text }, { name: text, isProtected: flag }));

/** By the names that a backup file gives them. */
export const templateSettings = {
  templates: new Setting(
    'ao3_export_templates',
    {},
    record({}, { html: templates, epub: templates, pdf: templates }),
  ),
  selected: new Setting('ao3_export_selected_templates', {}, mapOf(text)),
};

/** What one export writes. Backup files leave it out. */
export const exportFormats = new Setting<ExportFormat[]>(
  'ao3_export_selected_formats',
  ['html'],
  listOf(oneOf(...EXPORT_FORMATS)),
);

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

const format = oneOf(...EXPORT_FORMATS);

/** The format whose templates the panel showed last. */
export const lastFormat = new Setting<ExportFormat>('ao3_export_last_format', 'html', format);

const chosenFormats = new Setting<ExportFormat[] | undefined>(
  'ao3_export_selected_formats',
  undefined,
  listOf(format),
);

/** What one export writes. Earlier versions and backup files tell only the format shown last. */
export const exportFormats = {
  read: (): ExportFormat[] => chosenFormats.read() ?? [lastFormat.read()],
  save: (formats: ExportFormat[]): void => chosenFormats.save(formats),
};

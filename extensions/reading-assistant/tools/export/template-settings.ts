import { Setting } from '../../core/setting.ts';
import { flag, listOf, mapOf, record, text } from '../../core/value-guards.ts';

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

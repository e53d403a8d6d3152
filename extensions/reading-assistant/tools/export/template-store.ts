import { nextName } from '../../core/profile-store.ts';
import {
  DEFAULT_TEMPLATES,
  EXPORT_FORMATS,
  type ExportFormat,
  type ExportTemplate,
  type ExportTemplateSet,
} from './default-templates.ts';
import { templateSettings } from './template-settings.ts';

const TEMPLATES_KEY = templateSettings.templates.key;
const SELECTION_KEY = templateSettings.selected.key;

/** The id of the template that each format is exported with. */
export type ExportTemplateSelection = Record<ExportFormat, string>;

const DEFAULT_SELECTION: ExportTemplateSelection = {
  html: 'default_html',
  epub: 'default_epub',
  pdf: 'default_pdf',
};

/** The templates as they are stored; a format's first one stands in for any that is missing. */
export const ExportTemplateStore = {
  DEFAULT_TEMPLATES,

  /** Restores the built-in templates, once a page load. */
  init(): void {
    const stored = GM_getValue<Partial<ExportTemplateSet> | null>(TEMPLATES_KEY, null);
    const restored = stored?.epub ? restoreDefaults(stored) : DEFAULT_TEMPLATES;
    // Another tab may just have saved a template, which an unneeded write would undo.
    if (JSON.stringify(restored) !== JSON.stringify(stored)) GM_setValue(TEMPLATES_KEY, restored);
    if (!GM_getValue(SELECTION_KEY)) GM_setValue(SELECTION_KEY, DEFAULT_SELECTION);
  },

  getTemplates(format: ExportFormat): ExportTemplate[] {
    return readTemplates()[format] ?? [];
  },

  getTemplate(format: ExportFormat, id: string | undefined): ExportTemplate | undefined {
    const templates = this.getTemplates(format);
    return templates.find((template) => template.id === id) ?? templates[0];
  },

  saveTemplate(format: ExportFormat, template: ExportTemplate): void {
    const templates = [...this.getTemplates(format)];
    const index = templates.findIndex(({ id }) => id === template.id);
    if (index >= 0) templates[index] = template;
    else templates.push(template);
    storeTemplates(format, templates);
  },

  /** Adds a template under a name of its own, and selects it. */
  createTemplate(format: ExportFormat, css = DEFAULT_TEMPLATES[format][0]!.css): void {
    const id = `template_${Date.now()}`;
    const name = nextName('自定义', this.getTemplates(format));
    this.saveTemplate(format, { id, name, isProtected: false, css });
    this.select(format, id);
  },

  /** Also deletes a built-in template; the last one of a format makes room for a fresh copy. */
  deleteTemplate(format: ExportFormat, id: string): void {
    const templates = this.getTemplates(format).filter((template) => template.id !== id);
    storeTemplates(format, templates.length > 0 ? templates : DEFAULT_TEMPLATES[format]);
  },

  getSelection(): ExportTemplateSelection {
    return GM_getValue(SELECTION_KEY, DEFAULT_SELECTION);
  },

  select(format: ExportFormat, id: string): void {
    GM_setValue(SELECTION_KEY, { ...this.getSelection(), [format]: id });
  },

  getSelectedTemplate(format: ExportFormat): ExportTemplate | undefined {
    return this.getTemplate(format, this.getSelection()[format]);
  },
};

function readTemplates(): Partial<ExportTemplateSet> {
  return GM_getValue<Partial<ExportTemplateSet>>(TEMPLATES_KEY, DEFAULT_TEMPLATES);
}

function storeTemplates(format: ExportFormat, templates: ExportTemplate[]): void {
  GM_setValue(TEMPLATES_KEY, { ...readTemplates(), [format]: templates });
}

function restoreDefaults(stored: Partial<ExportTemplateSet>): Partial<ExportTemplateSet> {
  const restored = { ...stored };
  for (const format of EXPORT_FORMATS) {
    const [builtIn] = DEFAULT_TEMPLATES[format] as [ExportTemplate];
    const templates = [...(stored[format] ?? [])];
    const index = templates.findIndex(({ id }) => id === builtIn.id);
    if (index >= 0) templates[index] = builtIn;
    else templates.unshift(builtIn);
    restored[format] = templates;
  }
  return restored;
}

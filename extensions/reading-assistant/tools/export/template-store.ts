import { ProfileStore } from '../../core/profile-store.ts';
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
const DEFAULT_SELECTION: Record<ExportFormat, string> = {
  html: 'default_html',
  epub: 'default_epub',
  pdf: 'default_pdf',
};

/** The templates of each format; the selected one is what works are exported with. */
export const ExportTemplateStore: Record<ExportFormat, ProfileStore<ExportTemplate>> = {
  html: createStore('html'),
  epub: createStore('epub'),
  pdf: createStore('pdf'),
};

function createStore(format: ExportFormat): ProfileStore<ExportTemplate> {
  return new ProfileStore({
    listKey: TEMPLATES_KEY,
    selectedIdKey: SELECTION_KEY,
    member: format,
    nounForNames: '自定义',
    create: (name) => ({
      id: `template_${Date.now()}`,
      name,
      isProtected: false,
      css: DEFAULT_TEMPLATES[format][0]!.css,
    }),
    createFirst: () => DEFAULT_TEMPLATES[format],
  });
}

/** Brings the built-in templates up to date, once a page load. */
export function restoreDefaultTemplates(): void {
  const stored = GM_getValue<Partial<ExportTemplateSet> | null>(TEMPLATES_KEY, null);
  const restored = stored?.epub ? restoreDefaults(stored) : DEFAULT_TEMPLATES;
  // Another tab may just have saved a template, which an unneeded write would undo.
  if (JSON.stringify(restored) !== JSON.stringify(stored)) GM_setValue(TEMPLATES_KEY, restored);
  if (!GM_getValue(SELECTION_KEY)) GM_setValue(SELECTION_KEY, DEFAULT_SELECTION);
}

function restoreDefaults(stored: Partial<ExportTemplateSet>): Partial<ExportTemplateSet> {
  const restored = { ...stored };
  for (const format of EXPORT_FORMATS) {
    const [builtIn] = DEFAULT_TEMPLATES[format] as [ExportTemplate];
    const templates = [...(stored[format] ?? [])];
    const index = templates.findIndex(({ id }) => id === builtIn.id);
    // Its name is the reader's.
    if (index >= 0) templates[index] = { ...builtIn, name: templates[index]!.name || builtIn.name };
    else templates.unshift(builtIn);
    restored[format] = templates;
  }
  return restored;
}

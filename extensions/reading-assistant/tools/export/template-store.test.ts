/*
 * Checks what a page load makes of stored templates, and which formats an export writes. Each test
 * stubs the value store before the code under test reads it, then looks at the result through the
 * real stores.
 */
import { expect, test, vi } from 'vitest';
import { stubValueStore } from '../../core/stub-value-store.ts';
import { DEFAULT_TEMPLATES, type ExportTemplate } from './default-templates.ts';
import { exportFormats } from './template-settings.ts';
import { ExportTemplateStore, restoreDefaultTemplates } from './template-store.ts';

const [builtIn] = DEFAULT_TEMPLATES.epub as [ExportTemplate];
const own = { id: 'template_1', name: '自定义 1', isProtected: false, css: 'p {}' };
const renamed = { ...builtIn, name: 'Night' };

// Without an epub list the defaults replace everything, so the second row loses its own HTML
// template too. In the third, the default stays at index 1 and keeps the name "Night" but gets its
// CSS back; in the fourth, it is put in front.
test.each([
  { what: 'nothing', stored: undefined, epub: [builtIn] },
  { what: 'no list for books', stored: { html: [own] }, epub: [builtIn] },
  {
    what: 'an old and renamed default',
    stored: { epub: [own, { ...renamed, css: '' }] },
    epub: [own, renamed],
  },
  { what: 'a deleted default', stored: { epub: [own] }, epub: [builtIn, own] },
])('a page load that finds $what stored restores the defaults', ({ stored, epub }) => {
  stubValueStore({ ao3_export_templates: stored });
  restoreDefaultTemplates();
  expect(ExportTemplateStore.epub.getAllProfiles()).toEqual(epub);
  expect(ExportTemplateStore.html.getAllProfiles()).toEqual(DEFAULT_TEMPLATES.html);
});

test('a page load writes nothing over what other tabs have stored', () => {
  stubValueStore();
  restoreDefaultTemplates();
  ExportTemplateStore.epub.createProfile();
  // Watches writes only from here on: the first load and the new profile have to write.
  const write = vi.fn<typeof GM_setValue>();
  vi.stubGlobal('GM_setValue', write);
  restoreDefaultTemplates();
  expect(write).not.toHaveBeenCalled();
});

// No page load runs here, so the default has to come from the store itself.
test('the last template of a format makes room for the default', () => {
  stubValueStore({ ao3_export_templates: { ...DEFAULT_TEMPLATES, epub: [own] } });
  expect(ExportTemplateStore.epub.getCurrentProfile()).toEqual(own);
  ExportTemplateStore.epub.deleteProfile(own.id);
  expect(ExportTemplateStore.epub.getAllProfiles()).toEqual([builtIn]);
});

// Only a missing list falls back to the last format: the empty one in the third row stays empty,
// although "epub" is stored beside it.
test.each([
  { stored: {}, formats: ['html'] },
  // As earlier versions left it.
  { stored: { ao3_export_last_format: 'epub' }, formats: ['epub'] },
  {
    stored: { ao3_export_last_format: 'epub', ao3_export_selected_formats: [] },
    formats: [],
  },
])('an export writes $formats where $stored is stored', ({ stored, formats }) => {
  stubValueStore(stored);
  expect(exportFormats.read()).toEqual(formats);
});

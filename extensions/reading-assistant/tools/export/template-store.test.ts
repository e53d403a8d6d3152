import { expect, test, vi } from 'vitest';
import { stubValueStore } from '../../core/stub-value-store.ts';
import { DEFAULT_TEMPLATES, type ExportTemplate } from './default-templates.ts';
import { ExportTemplateStore } from './template-store.ts';

const [builtIn] = DEFAULT_TEMPLATES.epub as [ExportTemplate];
const own = { id: 'template_1', name: '自定义 1', isProtected: false, css: 'p {}' };
const changed = { ...builtIn, name: 'Changed', css: '' };

test.each([
  { what: 'nothing', stored: undefined, epub: [builtIn] },
  { what: 'no list for books', stored: { html: [own] }, epub: [builtIn] },
  { what: 'a changed default', stored: { epub: [own, changed] }, epub: [own, builtIn] },
  { what: 'a deleted default', stored: { epub: [own] }, epub: [builtIn, own] },
])('a page load that finds $what stored restores the defaults', ({ stored, epub }) => {
  stubValueStore({ ao3_export_templates: stored });
  ExportTemplateStore.init();
  expect(ExportTemplateStore.getTemplates('epub')).toEqual(epub);
  expect(ExportTemplateStore.getTemplates('html')).toEqual(DEFAULT_TEMPLATES.html);
});

test('a page load writes nothing over what other tabs have stored', () => {
  stubValueStore();
  ExportTemplateStore.init();
  ExportTemplateStore.saveTemplate('epub', own);
  const write = vi.fn<typeof GM_setValue>();
  vi.stubGlobal('GM_setValue', write);
  ExportTemplateStore.init();
  expect(write).not.toHaveBeenCalled();
});

test('the last template of a format makes room for the default', () => {
  stubValueStore({ ao3_export_templates: { ...DEFAULT_TEMPLATES, epub: [own] } });
  expect(ExportTemplateStore.getTemplate('epub', 'gone')).toEqual(own);
  ExportTemplateStore.deleteTemplate('epub', own.id);
  expect(ExportTemplateStore.getTemplates('epub')).toEqual([builtIn]);
});

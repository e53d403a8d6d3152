/*
 * Checks the export section of the settings: its templates, the style editor, and the choice of
 * formats. Each test opens the settings with stored values that lead to this section, works the
 * controls as a reader would, and then compares the storage or the controls. Storage is mostly
 * polled, since a change reaches it some time after the tap.
 */
import { expect, test } from 'vitest';
import { tap } from '../harness/phone-screen.ts';
import { readStorage } from './extension-storage.ts';
import { getBox, inLayer, isShown, tapOn, valueOf } from './panel-page.ts';
import { choose, fill, openSettings, scrollAndTap } from './settings-page.ts';

interface StoredTemplates {
  html: { id: string; name: string; css: string }[];
}

const section = { ao3_glossary_last_action: 'export_manage' };
/**
 * The names come from storage and not from the panel, so they show what has really been saved, in
 * its order.
 */
const readNames = async () =>
  ((await readStorage('ao3_export_templates')) as StoredTemplates).html.map(({ name }) => name);

test('templates are made, named, edited and deleted', async () => {
  const page = await openSettings(section);
  await choose(page, '#export-template-select', 'create_new');
  await choose(page, '#export-template-select', 'create_new');
  await expect.poll(readNames).toEqual(['默认', '自定义 1', '自定义 2']);
  // A new template is selected at once, so the steps below work on the second one.
  expect(await valueOf(page, '#export-template-name')).toBe('自定义 2');

  await fill(page, '#export-template-name', 'Night');
  await choose(page, '#export-action-select', 'edit');
  // Renaming keeps the place in the list, which is why the style is later looked for at index 2.
  await expect.poll(readNames).toEqual(['默认', '自定义 1', 'Night']);
  await scrollAndTap(page, '#btn-open-style-editor');
  await fill(page, '#es-textarea', 'body { color: silver }');
  await tapOn(page, '#es-btn-confirm');
  await expect
    .poll(async () => ((await readStorage('ao3_export_templates')) as StoredTemplates).html[2]?.css)
    .toBe('body { color: silver }');

  await choose(page, '#export-action-select', 'delete');
  await tapOn(page, '#ao3-custom-confirm-modal .cancel');
  // Once the section is back after the refusal, the three templates must still be there.
  await page.waitForSelector(inLayer('#export-template-name'), { visible: true });
  expect(await readNames()).toHaveLength(3);
  await choose(page, '#export-action-select', 'delete');
  await tapOn(page, '#ao3-custom-confirm-modal .confirm');
  await expect.poll(readNames).toEqual(['默认', '自定义 1']);
  // With the selected template gone, the choice falls back to the built-in one.
  expect(await valueOf(page, '#export-template-select')).toBe('default_html');

  // The next page load restores the built-in template.
  await choose(page, '#export-action-select', 'edit');
  await scrollAndTap(page, '#btn-open-style-editor');
  await fill(page, '#es-textarea', 'body { color: gold }');
  await tapOn(page, '#es-btn-confirm');
  // Editing the built-in template stores the style as a new template, which takes the free number
  // 2 and becomes the selected one.
  await expect.poll(readNames).toEqual(['默认', '自定义 1', '自定义 2']);
  await expect.poll(() => valueOf(page, '#export-template-select')).toMatch(/^template_/);
});

test('a style sheet in work is not lost by Escape or a tap beside it', async () => {
  const page = await openSettings({ ...section, ao3_export_last_action: 'edit' });
  await scrollAndTap(page, '#btn-open-style-editor');
  await fill(page, '#es-textarea', 'body { color: gold }');
  // Leaving the question is no answer either.
  for (const dialog of ['#es-textarea', '#ao3-custom-confirm-modal']) {
    // Escape in the editor brings up the question, and Escape in the question brings the editor
    // back. Each dialog must be there before the key is pressed.
    await getBox(page, dialog);
    await page.keyboard.press('Escape');
  }
  await getBox(page, '#es-textarea');
  expect(await valueOf(page, '#es-textarea')).toBe('body { color: gold }');
  // This point in the corner lies beside the dialog. Here the question is answered with yes, so
  // the editor closes and no template is made.
  await tap(page, { x: 5, y: 5 });
  await tapOn(page, '#ao3-custom-confirm-modal .confirm');
  await page.waitForSelector(inLayer('.ao3-overlay'), { hidden: true });
  expect(await isShown(page, '#btn-open-style-editor')).toBe(true);
  expect(await readNames()).toEqual(['默认']);
});

test('an export writes the format that the section shows', async () => {
  const page = await openSettings({ ...section, ao3_export_last_format: 'pdf' });
  expect(await valueOf(page, '#export-format-select')).toBe('pdf');
  await choose(page, '#export-format-select', 'epub');
  // A choice in the section replaces the whole list of formats to export, not just the one shown.
  await expect.poll(() => readStorage('ao3_export_selected_formats')).toEqual(['epub']);
  await scrollAndTap(page, '#btn-export-format-choose');
  // Each tap switches one format: PDF goes on and EPUB off, which leaves PDF for the section to
  // show.
  await tapOn(page, '.export-format-item:has([value="pdf"])');
  await tapOn(page, '.export-format-item:has([value="epub"])');
  await tapOn(page, '#ef-btn-confirm');
  await expect.poll(() => valueOf(page, '#export-format-select')).toBe('pdf');
});

test('an export without formats asks for some', async () => {
  // An empty list means that the reader has chosen no format, so the export asks instead of
  // writing one by default.
  const values = { ...section, ao3_export_selected_formats: [] };
  const page = await openSettings(values, 'archiveofourown.org/works/1001');
  await scrollAndTap(page, '#btn-export-execute');
  await tapOn(page, '#ao3-custom-confirm-modal .confirm');
  await tapOn(page, '.export-format-item:has([value="pdf"])');
  await tapOn(page, '.export-format-item:has([value="html"])');
  await tapOn(page, '#ef-btn-confirm');
  // The list has an order of its own: PDF was tapped first, yet HTML is stored before it.
  await expect.poll(() => readStorage('ao3_export_selected_formats')).toEqual(['html', 'pdf']);
});

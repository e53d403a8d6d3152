/*
 * Draws the export section's controls from the stored templates. The elements are looked up once;
 * each drawing then reads the format and action from their selects, and fills the template list,
 * the name field and the visible group to match. Nothing listens for changes here, so the caller
 * has to draw again after one.
 */
import { fillSelect, setValue } from '../../panel/controls.ts';
import type { ExportFormat } from './default-templates.ts';
import { ExportTemplateStore } from './template-store.ts';

/** The entry of the template list that makes a new one. */
export const CREATE_NEW = 'create_new';

export interface TemplateManagerView {
  renderExportManage: () => void;
}

export const ExportUIController = {
  /** Gives what draws the export section anew, from the stored values and its own two lists. */
  init(panel: ParentNode): TemplateManagerView {
    // The panel must hold all these ids before this runs, and keep the same elements afterwards.
    const find = <Control extends HTMLElement>(id: string) =>
      panel.querySelector<Control>(`#${id}`)!;
    const formatSelect = find<HTMLSelectElement>('export-format-select');
    const templateSelect = find<HTMLSelectElement>('export-template-select');
    const actionSelect = find<HTMLSelectElement>('export-action-select');
    const nameGroup = find('export-container-name');
    const styleGroup = find('export-container-edit');
    const nameField = find<HTMLInputElement>('export-template-name');

    return {
      renderExportManage() {
        const format = formatSelect.value as ExportFormat;
        const templates = ExportTemplateStore.getTemplates(format);
        const template = ExportTemplateStore.getSelectedTemplate(format);
        // Stores a selection only where the ids differ, so drawing again with a matching one
        // writes nothing.
        if (template && template.id !== ExportTemplateStore.getSelection()[format]) {
          ExportTemplateStore.select(format, template.id);
        }
        fillSelect(templateSelect, [
          ...templates.map(({ id, name }) => ({ value: id, text: name })),
          { value: CREATE_NEW, text: '新建模板' },
        ]);
        // Comes after the filling, since a select can only take a value that one of its options
        // has.
        setValue(templateSelect, template?.id ?? '');
        setValue(nameField, template?.name ?? '');
        // Any action but these two hides both groups.
        nameGroup.style.display = actionSelect.value === 'name' ? '' : 'none';
        styleGroup.style.display = actionSelect.value === 'edit' ? '' : 'none';
      },
    };
  },
};

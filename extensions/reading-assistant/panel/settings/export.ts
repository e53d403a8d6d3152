/*
 * Shows the templates of one file format at a time and offers to rename, restyle or delete them,
 * next to the buttons for choosing formats and exporting. The format select decides which store
 * the template list works on, and the list in turn calls back to draw the fields for the selected
 * template and action. onShow derives the shown format from the stored settings, so a handler that
 * changes it saves first and then calls onShow.
 */
import {
  EXPORT_FORMATS,
  type ExportFormat,
  type ExportTemplate,
} from '../../tools/export/default-templates.ts';
import { exportFormats, lastFormat } from '../../tools/export/template-settings.ts';
import { ExportTemplateStore } from '../../tools/export/template-store.ts';
import { BaseSettingsModule } from '../base-module.ts';
import {
  createActionButton,
  createActionRow,
  createPseudoSelect,
  createSection,
  createSelect,
  setValue,
} from '../controls.ts';
import { exportOpenWork, openExportFormatModal } from './export-format-dialog.ts';
import { openExportStyleModal } from './export-style-dialog.ts';
import { RecordFields } from './record-fields.ts';
import { RecordList } from './record-list.ts';

/** Manages the templates that works are exported with, and starts the export. */
export class ExportModule extends BaseSettingsModule {
  readonly #format = createSelect({
    id: 'export-format-select',
    label: '文件格式',
    choices: EXPORT_FORMATS.map((format) => ({ value: format, text: format.toUpperCase() })),
  });
  /**
   * The callback names #templates, which is initialised further down. That works because it runs
   * on a later save, not while the fields of the class are being set up.
   */
  readonly #fields = new RecordFields<ExportTemplate>(
    [
      {
        mode: 'name',
        id: 'export-container-name',
        fields: [
          {
            name: 'name',
            id: 'export-template-name',
            buttonId: 'btn-export-save-name',
            label: '模板名称',
            placeholder: '模板名称',
            isRequired: true,
          },
        ],
      },
    ],
    (name, text) => this.#templates.update({ [name]: text }),
  );
  readonly #styleEditor = createPseudoSelect({
    id: 'btn-open-style-editor',
    label: '样式编辑',
    text: '打开样式编辑器',
  });
  /**
   * The html store is only a start: onShow puts in the store of the shown format before the list
   * is drawn.
   */
  readonly #templates = new RecordList<ExportTemplate>({
    store: ExportTemplateStore.html,
    noun: '模板',
    profiles: { id: 'export-template-select', label: '当前模板', createText: '新建模板' },
    modes: {
      id: 'export-action-select',
      label: '模板管理',
      choices: [
        { value: 'name', text: '模板名称' },
        { value: 'edit', text: '样式编辑' },
      ],
      deleteChoice: { value: 'delete', text: '删除模板' },
      storedKey: 'ao3_export_last_action',
      ofNew: 'name',
      afterCancel: 'name',
    },
    // Runs for the selected template and action. The text fields get both, while the button for
    // the style editor is visible for "edit" alone.
    draw: (template, action) => {
      this.#fields.show(template, action);
      this.#styleEditor.group.style.display = action === 'edit' ? '' : 'none';
    },
  });
  readonly #chooseFormats = createActionButton('btn-export-format-choose', '格式选择');
  readonly #export = createActionButton('btn-export-execute', '导出文件');
  override readonly elements = [
    createSection(
      this.id,
      this.#format.group,
      ...this.#templates.groups,
      ...this.#fields.sections,
      Object.assign(this.#styleEditor.group, { id: 'export-container-edit' }),
    ),
    createActionRow('export-actions-container', this.#chooseFormats, this.#export),
  ];

  override onInit(): void {
    const { control: format } = this.#format;
    format.addEventListener('change', () => {
      // Who chooses a format here wants such a file.
      if (!exportFormats.read().includes(this.#shownFormat))
        exportFormats.save([this.#shownFormat]);
      // Both settings have to be saved before onShow reads them. If the format were missing from
      // the chosen ones, onShow would put the select back to another format. A format that is
      // already among them leaves the list alone; one that is not replaces the whole list.
      lastFormat.save(this.#shownFormat);
      this.onShow();
    });
    this.#styleEditor.control.addEventListener('click', () => {
      // The format and the selection are read at the press, so the editor opens on what is shown
      // then.
      openExportStyleModal(this.#shownFormat, this.#templates.selected?.id ?? '');
    });
    this.#chooseFormats.addEventListener('click', openExportFormatModal);
    this.#export.addEventListener('click', () => void exportOpenWork());
  }

  override onShow(): void {
    const last = lastFormat.read();
    const chosen = exportFormats.read();
    // With nothing chosen, every format is a candidate. The last used one is shown if it is a
    // candidate, otherwise the first: with only html chosen and another format used last, html is
    // shown.
    const formats = chosen.length > 0 ? chosen : EXPORT_FORMATS;
    setValue(this.#format.control, formats.includes(last) ? last : formats[0]!);
    // The store depends on the select's value, so it is set after setValue, and before show draws
    // from it.
    this.#templates.store = ExportTemplateStore[this.#shownFormat];
    this.#templates.show();
  }

  get #shownFormat(): ExportFormat {
    // The cast holds because the select's choices are built from EXPORT_FORMATS.
    return this.#format.control.value as ExportFormat;
  }
}

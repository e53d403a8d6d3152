import { EXPORT_FORMATS, type ExportFormat } from '../../tools/export/default-templates.ts';
import { ExportTemplateStore } from '../../tools/export/template-store.ts';
import {
  CREATE_NEW,
  ExportUIController,
  type TemplateManagerView,
} from '../../tools/export/template-manager-view.ts';
import { BaseSettingsModule } from '../base-module.ts';
import { askToDelete } from '../confirm-dialog.ts';
import {
  createActionButton,
  createActionRow,
  createPseudoSelect,
  createSection,
  createSelect,
  createTextField,
  setValue,
} from '../controls.ts';
import { exportOpenWork, openExportFormatModal } from './export-format-dialog.ts';
import { openExportStyleModal } from './export-style-dialog.ts';

const LAST_FORMAT_KEY = 'ao3_export_last_format';
const LAST_ACTION_KEY = 'ao3_export_last_action';

/** Manages the templates that works are exported with, and starts the export. */
export class ExportModule extends BaseSettingsModule {
  readonly #format = createSelect({
    id: 'export-format-select',
    label: '文件格式',
    choices: EXPORT_FORMATS.map((format) => ({ value: format, text: format.toUpperCase() })),
  });
  readonly #template = createSelect({ id: 'export-template-select', label: '当前模板' });
  readonly #action = createSelect({
    id: 'export-action-select',
    label: '模板管理',
    choices: [
      { value: 'name', text: '模板名称' },
      { value: 'edit', text: '样式编辑' },
      { value: 'delete', text: '删除模板' },
    ],
  });
  readonly #name = createTextField({
    id: 'export-template-name',
    label: '模板名称',
    placeholder: '模板名称',
    buttonId: 'btn-export-save-name',
  });
  readonly #styleEditor = createPseudoSelect({
    id: 'btn-open-style-editor',
    label: '样式编辑',
    text: '打开样式编辑器',
  });
  readonly #chooseFormats = createActionButton('btn-export-format-choose', '格式选择');
  readonly #export = createActionButton('btn-export-execute', '导出文件');
  override readonly elements = [
    createSection(
      this.id,
      this.#format.group,
      this.#template.group,
      this.#action.group,
      Object.assign(this.#name.group, { id: 'export-container-name' }),
      Object.assign(this.#styleEditor.group, { id: 'export-container-edit' }),
    ),
    createActionRow('export-actions-container', this.#chooseFormats, this.#export),
  ];
  #view!: TemplateManagerView;

  override onInit(): void {
    this.#view = ExportUIController.init(this.panel);
    this.#format.control.addEventListener('change', () => {
      GM_setValue(LAST_FORMAT_KEY, this.#shownFormat);
      this.#view.renderExportManage();
    });
    this.#template.control.addEventListener('change', () => this.#chooseTemplate());
    this.#action.control.addEventListener('change', () => void this.#chooseAction());
    this.#name.button.addEventListener('click', (event) => {
      if (!this.#rename()) event.preventDefault();
    });
    this.#styleEditor.control.addEventListener('click', () => {
      openExportStyleModal(this.#shownFormat, this.#template.control.value);
    });
    this.#chooseFormats.addEventListener('click', openExportFormatModal);
    this.#export.addEventListener('click', () => void exportOpenWork());
  }

  override onShow(): void {
    setValue(this.#format.control, GM_getValue(LAST_FORMAT_KEY, 'html'));
    setValue(this.#action.control, GM_getValue(LAST_ACTION_KEY, 'name'));
    this.#view.renderExportManage();
  }

  get #shownFormat(): ExportFormat {
    return this.#format.control.value as ExportFormat;
  }

  #chooseTemplate(): void {
    const { value } = this.#template.control;
    if (value === CREATE_NEW) {
      ExportTemplateStore.createTemplate(this.#shownFormat);
      this.#showNameField();
    } else {
      ExportTemplateStore.select(this.#shownFormat, value);
      this.#view.renderExportManage();
    }
  }

  async #chooseAction(): Promise<void> {
    const { value } = this.#action.control;
    if (value === 'delete') {
      await this.#deleteTemplate();
      this.#showNameField();
    } else {
      GM_setValue(LAST_ACTION_KEY, value);
      this.#view.renderExportManage();
    }
  }

  async #deleteTemplate(): Promise<void> {
    const format = this.#shownFormat;
    this.#view.renderExportManage();
    const template = ExportTemplateStore.getSelectedTemplate(format);
    if (!template) return;
    if (!(await askToDelete(`${template.name} 模板`))) return;
    ExportTemplateStore.deleteTemplate(format, template.id);
    const [first] = ExportTemplateStore.getTemplates(format);
    if (first) ExportTemplateStore.select(format, first.id);
  }

  #showNameField(): void {
    setValue(this.#action.control, 'name');
    GM_setValue(LAST_ACTION_KEY, 'name');
    this.#view.renderExportManage();
  }

  /** False when the name is refused. */
  #rename(): boolean {
    const template = ExportTemplateStore.getSelectedTemplate(this.#shownFormat);
    const name = this.#name.control.value.trim();
    if (!template || !name) return false;
    ExportTemplateStore.saveTemplate(this.#shownFormat, { ...template, name });
    this.#view.renderExportManage();
    return true;
  }
}

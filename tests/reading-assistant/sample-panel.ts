/** The settings panel with two modules that stand for the real ones. Loaded into a blank page. */
import { BaseSettingsModule } from '../../extensions/reading-assistant/panel/base-module.ts';
import {
  createActionButton,
  createActionRow,
  createSection,
  createSelect,
  createSwitchRow,
  createTextField,
  fillSelect,
  setValue,
} from '../../extensions/reading-assistant/panel/controls.ts';
import { showEntryState } from '../../extensions/reading-assistant/panel/drop-down.ts';
import { createSettingsPanelUI } from '../../extensions/reading-assistant/panel/frame.ts';
import { initializeSettingsPanelLogic } from '../../extensions/reading-assistant/panel/panel-logic.ts';
import { initShadowDOM } from '../../extensions/reading-assistant/panel/shadow-layer.ts';

export { showNotice } from '../../extensions/reading-assistant/shim/page-notice.ts';
export {
  askToConfirm,
  showCustomConfirm,
} from '../../extensions/reading-assistant/panel/confirm-dialog.ts';
export { createSelectionModal } from '../../extensions/reading-assistant/panel/selection-dialog.ts';

const services = [
  { value: 'google_translate', text: '谷歌翻译' },
  { value: 'deepseek_ai', text: 'DeepSeek' },
  { value: 'custom_1', text: '灯塔读书会的自建翻译服务（备用线路）', isDeletable: true },
  { value: 'custom_2', text: '默认 2', isDeletable: true },
  ...Array.from({ length: 12 }, (_, index) => ({ value: `${index}`, text: `服务 ${index}` })),
];

class ServicesModule extends BaseSettingsModule {
  readonly #switch = createSwitchRow({ id: 'setting-master-switch', label: '显示翻译按钮' });
  readonly #service = createSelect({
    id: 'setting-trans-engine',
    label: '翻译服务',
    choices: services,
  });
  readonly #key = createTextField({
    id: 'setting-input-apikey',
    label: '设置 DeepSeek API Key',
    placeholder: 'Key 1，Key 2，Key 3',
    isSecret: true,
    save(text) {
      if (text === 'refused') return false;
      GM_setValue('keys', [...GM_getValue<string[]>('keys', []), text]);
    },
  });
  override readonly elements = [this.#switch.group, this.#service.group, this.#key.group];

  override onInit(): void {
    this.#service.control.addEventListener('change', () => {
      GM_setValue('service', this.#service.control.value);
    });
    this.#service.control.addEventListener('ao3-dropdown-action', ({ detail }) => {
      GM_setValue('deleted', detail.value);
    });
  }

  override onSync(): void {
    setValue(this.#service.control, GM_getValue('service', 'deepseek_ai'));
    setValue(this.#key.control, GM_getValue<string[]>('keys', []).at(-1) ?? '');
  }

  override onHeaderDoubleClick(): void {
    GM_setValue('mode', 'full_page');
  }
}

class GlossaryModule extends BaseSettingsModule {
  readonly #glossary = createSelect({ id: 'setting-local-glossary-select', label: '当前术语表' });
  readonly #terms = createTextField({
    id: 'setting-input-local-sensitive',
    label: '区分大小写',
    placeholder: '原文1：译文1，原文2：译文2',
    save: () => {},
  });
  override readonly elements = [
    createSection(this.id, this.#glossary.group, this.#terms.group),
    createActionRow(
      'actions',
      createActionButton('import', '导入'),
      createActionButton('export', '导出'),
    ),
  ];

  override onInit(): void {
    const { control } = this.#glossary;
    control.addEventListener('ao3-dropdown-action', ({ detail }) => {
      if (detail.action !== 'toggle') return;
      const isEnabled = !GM_getValue('glossary_on', true);
      GM_setValue('glossary_on', isEnabled);
      showEntryState(control, detail, isEnabled);
    });
  }

  override onShow(): void {
    fillSelect(this.#glossary.control, [
      {
        value: 'long',
        text: '霜河志与灯火海岸人名地名总表（2024 年冬季校订版）',
        isEnabled: GM_getValue('glossary_on', true),
      },
      {
        value: 'other',
        text: 'Saltglass Chronicles – ships, harbours and everyone',
        isEnabled: false,
      },
      { value: 'create_new', text: '新建术语表' },
    ]);
  }
}

/** Gives what opens and closes the panel. */
export function startPanel() {
  initShadowDOM();
  const { togglePanel } = initializeSettingsPanelLogic(
    createSettingsPanelUI(),
    undefined,
    undefined,
    [
      { id: 'editable-section-local-manage', Module: GlossaryModule },
      { id: 'global-services', Module: ServicesModule },
    ],
  );
  return togglePanel;
}

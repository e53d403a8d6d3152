/*
 * Shows one section at a time of a custom service: its name, address, API keys or models. The
 * editor works either on a stored service, known by its id, or on a pending one that exists only
 * in memory. Every save goes through #ensureServiceExists, which turns a pending service into a
 * stored one, and then through #followChange, which syncs the panel and asks the service for its
 * models if it has an address but none yet. Answers come late, so they are checked against storage
 * before use.
 */
import { CUSTOM_EVENTS, raiseEvent } from '../../core/custom-events.ts';
import { generalSettings } from '../../core/general-settings.ts';
import { notifyAndLog } from '../../core/logged-request.ts';
import { Logger } from '../../core/logger.ts';
import { REPOSITORY_URL } from '../../core/project-addresses.ts';
import { settleStoredValues } from '../../core/settle-stored-values.ts';
import { splitApiKeys } from '../../core/split-api-keys.ts';
import { ACTIVE_MODEL_PREFIX_KEY, LAST_SECTION_PREFIX_KEY } from '../../translation/services.ts';
import type { CustomService } from '../../translation/types.ts';
import { showCustomConfirm } from '../confirm-dialog.ts';
import { createSection, createSelect, createTextField, setValue } from '../controls.ts';
import { saveOpenField } from '../field-saving.ts';
import {
  addCustomService,
  createServiceName,
  deleteCustomService,
  getApiKeyText,
  getCustomService,
  getFirstApiKey,
  saveApiKeys,
  updateCustomService,
  updateModels,
} from './custom-services.ts';
import {
  describeCompatibleRequest,
  readModelIds,
  requestModelList,
  type RequestFailureTexts,
} from './model-list-request.ts';

type Section = 'name' | 'url' | 'apiKey' | 'models';

/**
 * Shares the select with the model ids, so no model may have this id.
 */
const EDIT_MODELS = 'edit_models';
const PERMISSION_NOTICE = [
  '您正在添加一个自定义翻译服务接口地址。',
  '为了保护您的浏览器安全，油猴脚本要求您为这个新地址手动授权。',
  '您需要将刚才输入的接口地址域名添加到 Yarrowen 的 “域名白名单” 中。',
  '点击 “确定” ，将跳转到一份图文版操作教程；点击 “取消” ，则不会进行跳转。',
  '是否跳转到教程页面？',
].join('\n');

const FAILURES: RequestFailureTexts = {
  status: (status) => `服务器返回状态 ${status}。请检查接口地址和 API Key。`,
  network: '网络请求失败，请检查您的网络连接和浏览器控制台。',
  timeout: '请求超时。',
};

/**
 * Edits the services that the reader adds. A new one is only pending until something of it has been
 * saved: then it is stored, and chosen.
 */
export class CustomServiceManager {
  readonly container: HTMLElement;
  readonly #section = createSelect({
    id: 'custom-service-action-select',
    label: '自定义翻译服务',
    isLabelFixed: true,
    choices: [
      { value: 'name', text: '设置服务名称' },
      { value: 'url', text: '设置接口地址' },
      { value: 'apiKey', text: '设置 API Key' },
      { value: 'models', text: '设置模型 ID' },
    ],
  });
  readonly #editor = createSection('custom-service-editor');
  /**
   * At most one of this and #pending is set. Both are empty before the first service is opened and
   * after a pending one is cancelled.
   */
  #id: string | undefined;
  #pending: Omit<CustomService, 'id'> | undefined;

  constructor() {
    this.container = createSection('custom-service-container', this.#section.group, this.#editor);
    this.#section.control.addEventListener('change', () => {
      // A pending service has no id to store this under. Its section is stored once it is created.
      if (this.#id) GM_setValue(LAST_SECTION_PREFIX_KEY + this.#id, this.#section.control.value);
      this.#draw();
    });
  }

  get isPending(): boolean {
    return this.#pending !== undefined;
  }

  enterEditMode(id: string): void {
    this.#pending = undefined;
    this.#id = id;
    setValue(this.#section.control, GM_getValue(LAST_SECTION_PREFIX_KEY + id, 'name'));
    this.#draw();
  }

  startPendingCreation(): void {
    this.#pending = { name: createServiceName(), url: '', models: [], modelsRaw: '' };
    this.#id = undefined;
    setValue(this.#section.control, 'name');
    this.#draw();
  }

  cancelPending(): void {
    // Storage needs no change, since a pending service was never written there.
    this.#pending = undefined;
  }

  deleteService(id: string): void {
    deleteCustomService(id);
    raiseEvent(CUSTOM_EVENTS.PANEL_STATE_SYNC);
  }

  #draw(isEditingModels = false): void {
    // Must come before the service is looked up: saving the open text can turn the pending service
    // into a stored one, and the new control should show the saved values.
    saveOpenField();
    const service = this.#pending ?? getCustomService(this.#id);
    const section = this.#section.control.value as Section;
    const group =
      section === 'models'
        ? this.#createModelControl(service, isEditingModels)
        : this.#createField(section, service);
    this.#editor.replaceChildren(group);
    if (isEditingModels) group.querySelector('input')?.focus();
  }

  #createField(section: Exclude<Section, 'models'>, service?: Partial<CustomService>): HTMLElement {
    const owner = service?.name || (this.isPending ? '新服务' : '自定义服务');
    const options = {
      name: { id: 'custom-service-name-input', label: '服务名称', value: service?.name },
      url: {
        id: 'custom-service-url-input',
        label: '接口地址',
        placeholder: 'https://api.example.com/v1/chat/completions',
        value: service?.url,
        inputMode: 'url',
      },
      apiKey: {
        id: 'custom-service-apikey-input',
        label: `设置 ${owner} API Key`,
        placeholder: 'Key 1，Key 2，Key 3',
        value: this.#id && getApiKeyText(this.#id),
        isSecret: true,
        isList: true,
      },
    }[section];
    const save = (text: string) => this.#saveText(section, text.trim());
    return createTextField({ ...options, save }).group;
  }

  /** False when the text is refused. */
  #saveText(section: Exclude<Section, 'models'>, text: string): boolean {
    // Empty text passes, so an address can be removed. The check comes before the service is
    // created, so a refused address doesn't bring a pending one into being.
    if (section === 'url' && text && !/^http/i.test(text)) {
      notifyAndLog('接口地址格式不正确，必须以 http 或 https 开头。', '保存失败', 'error');
      return false;
    }
    const id = this.#ensureServiceExists();
    if (!id) return false;
    // Keys have storage entries of their own; name and address are written into the service's
    // record, which fails if it was deleted meanwhile.
    if (section === 'apiKey') saveApiKeys(id, text);
    else if (!updateCustomService(id, { [section]: text })) return false;
    this.#followChange(id);
    if (section === 'url') void explainPermission();
    return true;
  }

  #createModelControl(service?: Partial<CustomService>, isEditing = false): HTMLElement {
    const models = service?.models ?? [];
    // Prefers the text as the reader typed it, and joins the ids only where there is none.
    const text = service?.modelsRaw || models.join(', ');
    // Without models there is nothing to choose from, so the text field appears at once.
    if (isEditing || !text) return this.#createModelField(text, isEditing);

    const { group, control } = createSelect({
      id: 'custom-service-models-select',
      label: '模型 ID',
      isLabelFixed: true,
      choices: [
        ...models.map((model) => ({ value: model, text: model })),
        { value: EDIT_MODELS, text: '编辑模型 ID' },
      ],
    });
    // The id is set here, because a pending service has no models and has already been given the
    // text field.
    const activeModelKey = ACTIVE_MODEL_PREFIX_KEY + this.#id;
    // The first model is shown as the default but not stored until the reader chooses.
    setValue(control, GM_getValue(activeModelKey, models[0] ?? ''));
    control.addEventListener('change', () => {
      // Replaces the select with the text field, so the edit entry is never stored as a model.
      if (control.value === EDIT_MODELS) this.#draw(true);
      else GM_setValue(activeModelKey, control.value);
    });
    return group;
  }

  #createModelField(value: string, isStandIn: boolean): HTMLElement {
    return createTextField({
      id: 'custom-service-models-input',
      label: '模型 ID',
      placeholder: 'model 1，model 2，model 3',
      value,
      isList: true,
      isStandIn,
      save: (text) => {
        const id = this.#ensureServiceExists();
        // Stores both the split ids and the typed text, which the field shows again later. A
        // service deleted meanwhile makes the save fail.
        if (!id || !updateModels(id, splitApiKeys(text), text)) return false;
        this.#followChange(id);
      },
    }).group;
  }

  /** Gives the id of the service in the editor, which a first save creates. */
  #ensureServiceExists(): string | undefined {
    if (this.#pending) {
      // The id is set and the pending values are dropped together, so a further save changes this
      // service and doesn't add another.
      this.#id = addCustomService(this.#pending).id;
      this.#pending = undefined;
      GM_setValue(LAST_SECTION_PREFIX_KEY + this.#id, this.#section.control.value);
      generalSettings.service.save(this.#id);
    }
    return this.#id;
  }

  #followChange(id: string): void {
    raiseEvent(CUSTOM_EVENTS.PANEL_STATE_SYNC);
    const service = getCustomService(id);
    // Runs after a save of any section, so a corrected key or address leads to another try as long
    // as the list is empty.
    if (service?.url && !service.models?.length) void this.#fetchModels(service);
  }

  async #fetchModels({ id, name, url }: CustomService): Promise<void> {
    // A failure becomes a value here, so it passes the same check as a list, and an outdated
    // request fails without a message.
    const answer = await requestModels(url, getFirstApiKey(id)).catch((error: Error) => error);
    await settleStoredValues();
    // Read again after the waiting, since the record passed in may be out of date by now.
    const service = getCustomService(id);
    // The reader may have typed a list meanwhile, or another address, which has then been asked too.
    if (service?.url !== url || service.models?.length) return;
    if (answer instanceof Error) {
      Logger.error('Network', `自动获取模型失败: ${answer.message}`);
      notifyAndLog(`自动获取模型失败：${answer.message}`, '操作失败', 'error');
      return;
    }
    // The text is filled in along with the ids, so that the models a and b appear as "a, b" when
    // edited.
    updateModels(id, answer, answer.join(', '));
    Logger.info('Network', `成功为自定义服务 ${name || '新服务'} 获取 ${answer.length} 个模型`);
    // Only if the editor still holds this service. The select itself is unchanged until
    // enterEditMode reads the stored section.
    if (this.#id === id) GM_setValue(LAST_SECTION_PREFIX_KEY + id, 'models');
    // Shows them once nobody is typing.
    raiseEvent(CUSTOM_EVENTS.PANEL_STATE_SYNC);
  }
}

async function requestModels(url: string, key: string): Promise<string[]> {
  const request = describeCompatibleRequest(url, key);
  const { data } = (await requestModelList(request, FAILURES)) as { data?: unknown };
  if (!Array.isArray(data) || data.length === 0) {
    throw new Error('API 返回的数据格式不正确或模型列表为空。');
  }
  const models = readModelIds(data);
  // A list with entries can still hold no usable id, which the check above doesn't notice.
  if (models.length === 0) throw new Error('未能从 API 响应中提取任何有效的模型 ID。');
  return models;
}

/** Userscript managers ask before a script may reach a new address. */
async function explainPermission(): Promise<void> {
  if (generalSettings.hidesPermissionNotice.read()) return;
  try {
    // Cancelling rejects the promise and ends in the empty catch, so no page is opened.
    const answer = await showCustomConfirm(PERMISSION_NOTICE, '安全授权', {
      useTextIndent: true,
      showNeverAgain: true,
      modalClass: 'whitelist-auth-modal',
    });
    // This answer stores the wish and opens nothing; any other one leads to the instructions.
    if (answer === 'never_again') generalSettings.hidesPermissionNotice.save(true);
    else window.open(`${REPOSITORY_URL}#custom-services`, '_blank', 'noopener');
  } catch {
    // Cancelled.
  }
}

/*
 * Offers the models of one built-in service in a select whose last three entries are actions:
 * fetch the list from the service, edit it as text, or reset it. The list comes from storage if
 * one was saved there, else from the service's configuration. show sets the service that later
 * choices apply to, so it must run before the reader can choose. After an action the select is
 * drawn again, either directly or by way of the panel's sync event.
 */
import { CUSTOM_EVENTS, raiseEvent } from '../../core/custom-events.ts';
import { notifyAndLog } from '../../core/logged-request.ts';
import { Logger } from '../../core/logger.ts';
import { engineMenuConfig } from '../../translation/services.ts';
import { createSection, createSelect, createTextField, fillSelect, setValue } from '../controls.ts';
import { saveOpenField } from '../field-saving.ts';
import { getFirstApiKey } from './custom-services.ts';
import {
  describeBuiltInRequest,
  readModelIds,
  requestModelList,
  type RequestFailureTexts,
} from './model-list-request.ts';
import { parseModelString, stringifyModelObject } from './model-table-text.ts';

/**
 * These three share the select with the model ids, so none may equal an id.
 */
const FETCH = 'FETCH_MODELS_INLINE';
const EDIT = 'EDIT_MODELS_INLINE';
const RESET = 'RESET_MODELS_INLINE';

const FAILURES: RequestFailureTexts = {
  status: (status) => `HTTP ${status}`,
  network: '网络请求失败',
  timeout: '请求超时',
};

/** Chooses among the models of a built-in service, and edits the list of them. */
export class BuiltInModels {
  readonly container = createSection('setting-model-group');
  readonly #model = createSelect({ id: 'setting-trans-model', label: '使用模型' });
  #service = '';

  constructor() {
    this.#model.control.addEventListener('change', () => this.#choose(this.#model.control.value));
  }

  /** Draws the select, or nothing for a service without models. */
  show(service: string): void {
    // Saving an open list calls show for that list's own service. Done after the next line, it
    // would put the former service back.
    saveOpenField();
    this.#service = service;
    const { modelGmKey } = engineMenuConfig[service] ?? {};
    if (!modelGmKey) {
      this.container.replaceChildren();
      return;
    }
    const models = getModels(service);
    const ids = Object.keys(models);
    const stored = GM_getValue(modelGmKey, '');
    // A choice that is no longer in the table, or was never made, gives way to the first model.
    if (!ids.includes(stored)) GM_setValue(modelGmKey, ids[0]);

    const { group, control } = this.#model;
    fillSelect(control, [
      ...Object.entries(models).map(([value, text]) => ({ value, text })),
      { value: FETCH, text: '获取模型 ID' },
      { value: EDIT, text: '编辑模型 ID' },
      { value: RESET, text: '重置模型 ID' },
    ]);
    // Also moves the select off an action entry, which is never stored as the model.
    setValue(control, GM_getValue(modelGmKey, ''));
    // Undoes the lock that a fetch puts on the select.
    control.disabled = false;
    this.container.replaceChildren(group);
  }

  #choose(value: string): void {
    if (value === FETCH) {
      void this.#fetch(this.#service);
    } else if (value === EDIT) {
      this.#edit();
    } else if (value === RESET) {
      GM_deleteValue(getTableKey(this.#service));
      this.show(this.#service);
    } else {
      GM_setValue(engineMenuConfig[this.#service]!.modelGmKey!, value);
    }
  }

  #edit(): void {
    // Held in a constant because the field may be saved when another service is about to be shown.
    const service = this.#service;
    const text = stringifyModelObject(getModels(service)).replaceAll('\n', ' ');
    const { group, control } = createTextField({
      id: 'setting-input-models',
      label: '编辑模型 ID',
      placeholder: "'ID 1': '名称 1', 'ID 2': '名称 2'",
      value: text,
      isList: true,
      isStandIn: true,
      save: (changed) => {
        // A list that arrived meanwhile must not give way to the old one.
        if (changed !== text) storeModels(service, parseModelString(changed));
        // Needed even when nothing changed, since the text field has taken the place of the
        // select.
        this.show(service);
      },
    });
    this.container.replaceChildren(group);
    control.focus();
  }

  /**
   * The service is passed in, so an answer that comes after a switch is still stored under the
   * service that was asked.
   */
  async #fetch(service: string): Promise<void> {
    const { displayName, modelGmKey } = engineMenuConfig[service]!;
    const key = getFirstApiKey(service);
    if (!key) {
      notifyAndLog(`请先设置 ${displayName} 的 API Key。`, '获取失败', 'error');
      // Puts the select back on the stored model, as it still stands on the fetch entry.
      this.show(service);
      return;
    }
    const { control } = this.#model;
    // The selected option is the fetch entry itself. Its text returns when show fills the select
    // again.
    control.selectedOptions[0]!.text = '获取中...';
    control.disabled = true;
    try {
      const ids = await requestModelIds(service, key);
      storeModels(service, Object.fromEntries(ids.map((id) => [id, id])));
      // The list can't be empty here, since requestModelIds throws in that case.
      if (!ids.includes(GM_getValue(modelGmKey!, ''))) GM_setValue(modelGmKey!, ids[0]);
    } catch (error) {
      const { message } = error as Error;
      Logger.error('Network', `获取模型失败: ${message}`);
      notifyAndLog(`获取模型失败：${message}`, '操作失败', 'error');
    }
    // Shows them once nobody is typing.
    raiseEvent(CUSTOM_EVENTS.PANEL_STATE_SYNC);
  }
}

function getTableKey(service: string): string {
  return `${service}_custom_model_mapping`;
}

function getModels(service: string): Record<string, string> {
  // A stored table replaces the configured one as a whole; the two are not merged.
  return GM_getValue(getTableKey(service), engineMenuConfig[service]?.modelMapping ?? {});
}

/** Without any model the built-in list holds again. */
function storeModels(service: string, models: Record<string, string>): void {
  if (Object.keys(models).length > 0) GM_setValue(getTableKey(service), models);
  else GM_deleteValue(getTableKey(service));
}

async function requestModelIds(service: string, key: string): Promise<string[]> {
  const answer = await requestModelList(describeBuiltInRequest(service, key), FAILURES);
  const { data, models } = answer as { data?: unknown; models?: unknown };
  // For google_ai the ids are names under "models", and "models/abc" becomes "abc". Other answers
  // are either a bare array or hold one under "data".
  const ids =
    service === 'google_ai'
      ? readModelIds(models, 'name').map((name) => name.replace('models/', ''))
      : readModelIds(Array.isArray(answer) ? answer : data);
  // Throwing keeps the stored table as it was, because the caller stores only after this returns.
  if (ids.length === 0) throw new Error('模型列表为空');
  return ids;
}

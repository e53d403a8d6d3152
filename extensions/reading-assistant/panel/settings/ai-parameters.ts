import { CUSTOM_EVENTS, raiseEvent } from '../../core/custom-events.ts';
import { BASE_AI_PARAMS, ProfileManager } from '../../translation/parameter-profiles.ts';
import type { TranslationProfile } from '../../translation/types.ts';
import { BaseSettingsModule } from '../base-module.ts';
import { askToDelete } from '../confirm-dialog.ts';
import {
  createPseudoSelect,
  createSection,
  createSelect,
  createTextArea,
  createTextField,
  fillSelect,
  setValue,
  type Choice,
  type ValueControl,
} from '../controls.ts';
import { saveOpenField } from '../field-saving.ts';
import { nextName } from '../../core/profile-store.ts';
import { AI_PARAMETERS, REASONING_EFFORTS, type AiParameter } from './ai-parameter-table.ts';
import { createServiceAssociationModal } from './service-association-dialog.ts';
import { validateAiParam } from './validate-ai-parameter.ts';

const PROFILE_KEY = 'ao3_ai_settings_last_profile';
const PARAMETER_KEY = 'ao3_ai_settings_last_param';
const FIRST_PARAMETER = 'system_prompt';
const FIRST_MACHINE_PARAMETER = 'chunk_size';
const CREATE = 'create_new';
const RENAME = 'rename_profile';
const DELETE = 'delete_profile';

/** Edits how services are asked: prompts, limits and rates, in profiles for groups of services. */
export class AiSettingsModule extends BaseSettingsModule {
  readonly #profile = createSelect({ id: 'ai-profile-select', label: '参数配置' });
  readonly #services = createPseudoSelect({
    id: 'ai-service-association-trigger',
    label: '翻译服务',
    text: '关联翻译服务',
  });
  readonly #parameter = createSelect({ id: 'ai-param-select', label: '参数选择' });
  readonly #editor = createSection('ai-param-input-area');
  override readonly elements = [
    createSection(
      this.id,
      this.#profile.group,
      this.#services.group,
      this.#parameter.group,
      this.#editor,
    ),
  ];

  override onInit(): void {
    const { control: profile } = this.#profile;
    const { control: parameter } = this.#parameter;
    profile.addEventListener('change', () => {
      if (profile.value === CREATE) {
        const name = nextName('配置', ProfileManager.getAllProfiles());
        GM_setValue(PROFILE_KEY, ProfileManager.createProfile(name));
        GM_setValue(PARAMETER_KEY, FIRST_PARAMETER);
      } else {
        GM_setValue(PROFILE_KEY, profile.value);
      }
      this.onShow();
    });
    parameter.addEventListener('change', () => {
      if (parameter.value === DELETE) {
        void this.#deleteProfile();
      } else {
        GM_setValue(PARAMETER_KEY, parameter.value);
        this.onShow();
      }
    });
    this.#services.control.addEventListener('click', () => {
      const { value } = profile;
      createServiceAssociationModal(value, (services) =>
        ProfileManager.updateServiceAssociation(value, services),
      );
    });
  }

  override onShow(): void {
    saveOpenField();
    const profile = this.#showProfiles();
    if (!profile) return;
    const choices = listParameters(profile);
    fillSelect(this.#parameter.control, choices);
    let chosen = GM_getValue(PARAMETER_KEY, FIRST_PARAMETER);
    if (chosen === DELETE || !choices.some(({ value }) => value === chosen)) {
      chosen = profile.isTraditional ? FIRST_MACHINE_PARAMETER : FIRST_PARAMETER;
      GM_setValue(PARAMETER_KEY, chosen);
    }
    setValue(this.#parameter.control, chosen);
    const parameter = AI_PARAMETERS.find(({ value }) => value === chosen);
    this.#editor.replaceChildren(
      parameter ? createEditor(profile, parameter) : this.#createNameField(profile),
    );
  }

  /** Gives the profile to edit: the one chosen last, as long as there is one. */
  #showProfiles(): TranslationProfile | undefined {
    const profiles = ProfileManager.getAllProfiles();
    const lastId = GM_getValue(PROFILE_KEY);
    const profile = profiles.find(({ id }) => id === lastId) ?? profiles[0];
    fillSelect(this.#profile.control, [
      ...profiles.map(({ id, name }) => ({ value: id, text: name })),
      { value: CREATE, text: '新建配置' },
    ]);
    if (profile) {
      setValue(this.#profile.control, profile.id);
      GM_setValue(PROFILE_KEY, profile.id);
    }
    return profile;
  }

  #createNameField({ id, name }: TranslationProfile): HTMLElement {
    const { group, control, button } = createTextField({
      id: 'ai-profile-rename-input',
      label: '配置名称',
      value: name,
    });
    button.addEventListener('click', (event) => {
      const profile = ProfileManager.getProfile(id);
      const newName = control.value.trim();
      if (profile && newName) {
        ProfileManager.saveProfile({ ...profile, name: newName });
        this.#showProfiles();
      } else {
        event.preventDefault();
      }
    });
    return group;
  }

  async #deleteProfile(): Promise<void> {
    const profile = ProfileManager.getProfile(this.#profile.control.value);
    if (profile && (await askToDelete(`${profile.name} 参数配置`))) {
      ProfileManager.deleteProfile(profile.id);
      GM_setValue(PARAMETER_KEY, FIRST_PARAMETER);
    }
    this.onShow();
  }
}

function listParameters({ isTraditional = false, isProtected }: TranslationProfile): Choice[] {
  const parameters = AI_PARAMETERS.filter(({ isForModels }) => !(isTraditional && isForModels));
  const choices = parameters.map(({ value, label }): Choice => ({ value, text: label }));
  if (isTraditional || !isProtected) choices.push({ value: RENAME, text: '设置参数配置名' });
  if (!isProtected) choices.push({ value: DELETE, text: '删除此参数配置' });
  return choices;
}

function createEditor({ id, params }: TranslationProfile, parameter: AiParameter): HTMLElement {
  const { value: name, editor } = parameter;
  const value = String(params[name] ?? BASE_AI_PARAMS[name]);
  const options = {
    id: `ai-param-input-${name}`,
    label: parameter.label + (parameter.hint ?? ''),
    value,
  };
  if (editor === 'select') {
    const { group, control } = createSelect({
      ...options,
      isLabelFixed: true,
      choices: REASONING_EFFORTS,
    });
    setValue(control, value);
    control.addEventListener('change', () => storeParameter(id, name, control.value));
    return group;
  }
  if (editor === 'long-text') {
    const { group, control } = createTextArea(options);
    control.addEventListener('change', () => saveParameter(id, parameter, control));
    return group;
  }
  const { group, control, button } = createTextField(options);
  if (typeof editor === 'object') {
    const { min, max = '', step } = editor;
    Object.assign(control, { type: 'number', inputMode: 'decimal', min, max, step });
  }
  button.addEventListener('click', (event) => {
    if (!saveParameter(id, parameter, control)) event.preventDefault();
  });
  return group;
}

/** False when the text was refused and the default value took its place. */
function saveParameter(profileId: string, parameter: AiParameter, control: ValueControl): boolean {
  const { value: name } = parameter;
  const validation = validateAiParam(control.value, parameter);
  const isValid = 'value' in validation;
  const value = isValid ? validation.value : BASE_AI_PARAMS[name];
  if (!isValid) {
    const text = `${validation.message}\n已自动重置为默认值：${value}。`;
    GM_notification(text, '参数设置错误');
  }
  setValue(control, String(value));
  storeParameter(profileId, name, value);
  if (name === 'lazy_load_margin') raiseEvent(CUSTOM_EVENTS.LAZY_LOAD_MARGIN_CHANGED);
  return isValid;
}

function storeParameter(
  profileId: string,
  name: AiParameter['value'],
  value: string | number,
): void {
  const profile = ProfileManager.getProfile(profileId);
  if (!profile) return;
  ProfileManager.saveProfile({ ...profile, params: { ...profile.params, [name]: value } });
}

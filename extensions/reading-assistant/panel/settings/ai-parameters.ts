/*
 * Lets the reader choose a profile and one of its parameters, and draws the single field that
 * edits it. The RecordList holds the selection and calls draw with the profile and the mode; a
 * change in the field goes through validation, where it was typed, and then to the list's update.
 * Services are tied to a profile in a dialog of their own.
 */
import { CUSTOM_EVENTS, raiseEvent } from '../../core/custom-events.ts';
import { BASE_AI_PARAMS, ProfileManager } from '../../translation/parameter-profiles.ts';
import type { TranslationProfile } from '../../translation/types.ts';
import { BaseSettingsModule } from '../base-module.ts';
import {
  createPseudoSelect,
  createSection,
  createSelect,
  createTextArea,
  createTextField,
  setValue,
  type ValueControl,
} from '../controls.ts';
import { AI_PARAMETERS, REASONING_EFFORTS, type AiParameter } from './ai-parameter-table.ts';
import { RecordList } from './record-list.ts';
import { createServiceAssociationModal } from './service-association-dialog.ts';
import { validateAiParam } from './validate-ai-parameter.ts';

/**
 * Shares the list with the parameters but has no entry in AI_PARAMETERS; that is how draw and
 * isOffered tell it apart.
 */
const RENAME = 'rename_profile';

/** Edits how services are asked: prompts, limits and rates, in profiles for groups of services. */
export class AiSettingsModule extends BaseSettingsModule {
  readonly #services = createPseudoSelect({
    id: 'ai-service-association-trigger',
    label: '翻译服务',
    text: '关联翻译服务',
  });
  readonly #editor = createSection('ai-param-input-area');
  readonly #profiles = new RecordList<TranslationProfile>({
    store: ProfileManager,
    noun: '参数配置',
    profiles: { id: 'ai-profile-select', label: '参数配置', createText: '新建配置' },
    modes: {
      id: 'ai-param-select',
      label: '参数选择',
      choices: [
        ...AI_PARAMETERS.map(({ value, label }) => ({ value, text: label })),
        { value: RENAME, text: '设置参数配置名' },
      ],
      isOffered,
      deleteChoice: { value: 'delete_profile', text: '删除此参数配置' },
      storedKey: 'ao3_ai_settings_last_param',
      ofNew: 'system_prompt',
    },
    // The old field is replaced as a whole, so at most one editor exists. A mode that is not found
    // in the table gets the field for the name.
    draw: (profile, mode) => {
      const parameter = AI_PARAMETERS.find(({ value }) => value === mode);
      this.#editor.replaceChildren(
        parameter ? this.#createEditor(profile, parameter) : this.#createNameField(profile.name),
      );
    },
  });
  override readonly elements = [
    createSection(
      this.id,
      this.#profiles.groups[0],
      this.#services.group,
      this.#profiles.groups[1],
      this.#editor,
    ),
  ];

  override onInit(): void {
    this.#services.control.addEventListener('click', () => {
      // Read at the click and kept for the answer, so the services go to the profile for which the
      // dialog was opened, even if the selection has changed since.
      const id = this.#profiles.selected?.id ?? '';
      createServiceAssociationModal(id, (services) =>
        ProfileManager.updateServiceAssociation(id, services),
      );
    });
  }

  override onShow(): void {
    this.#profiles.show();
  }

  #createNameField(value: string): HTMLElement {
    const save = (text: string) => {
      const name = text.trim();
      // A name of blanks alone is refused, and the profile keeps the one it has.
      if (!name) return false;
      this.#profiles.update({ name });
    };
    return createTextField({ id: 'ai-profile-rename-input', label: '配置名称', value, save }).group;
  }

  #createEditor({ params }: TranslationProfile, parameter: AiParameter): HTMLElement {
    const { value: name, editor } = parameter;
    // A profile may lack a parameter, which then shows its base value. Only null and undefined
    // count as lacking, so a temperature of 0 is shown as 0.
    const value = String(params[name] ?? BASE_AI_PARAMS[name]);
    const options = {
      id: `ai-param-input-${name}`,
      label: parameter.label + (parameter.hint ?? ''),
      value,
    };
    if (editor === 'select') {
      const choices = REASONING_EFFORTS;
      const { group, control } = createSelect({ ...options, isLabelFixed: true, choices });
      setValue(control, value);
      // Needs no validation, since a select can give only one of its choices.
      control.addEventListener('change', () => this.#store(name, control.value));
      return group;
    }
    if (editor === 'long-text') {
      const { group, control } = createTextArea(options);
      control.addEventListener('change', () => this.#save(parameter, control));
      return group;
    }
    // Names control before the next line declares it. That works because save runs only on a later
    // edit; a call during createTextField would throw.
    const save = () => this.#save(parameter, control);
    const { group, control } = createTextField({ ...options, save });
    if (typeof editor === 'object') {
      const { min, max = '', step } = editor;
      // An empty max sets no limit, so temperature stops at 2 while chunk_size is open upwards.
      // These attributes guide the field; what is stored is decided in #save.
      Object.assign(control, { type: 'number', inputMode: 'decimal', min, max, step });
    }
    return group;
  }

  /** False when the text was refused and the default value took its place. */
  #save(parameter: AiParameter, control: ValueControl): boolean {
    const { value: name } = parameter;
    const validation = validateAiParam(control.value, parameter);
    // The result has either a value or a message, and the presence of "value" tells which.
    const isValid = 'value' in validation;
    const value = isValid ? validation.value : BASE_AI_PARAMS[name];
    if (!isValid) {
      const text = `${validation.message}\n已自动重置为默认值：${value}。`;
      GM_notification(text, '参数设置错误');
    }
    // Writes back what is stored, so the field also shows a value that validation has changed or
    // the default has replaced.
    setValue(control, String(value));
    this.#store(name, value);
    // Raised after storing, so that a listener which reads the profile finds the new margin.
    if (name === 'lazy_load_margin') raiseEvent(CUSTOM_EVENTS.LAZY_LOAD_MARGIN_CHANGED);
    return isValid;
  }

  #store(name: AiParameter['value'], value: string | number): void {
    // Taken from the list at the time of the change and not from when the field was drawn, so that
    // earlier edits of other parameters are kept in the copy.
    const params = this.#profiles.selected?.params;
    this.#profiles.update({ params: { ...params, [name]: value } });
  }
}

/** Machine translation has no prompts, and the default profile keeps its name. */
function isOffered(mode: string, { isProtected, isTraditional }: TranslationProfile): boolean {
  // A machine translation profile can be renamed even when it is protected.
  if (mode === RENAME) return isTraditional || !isProtected;
  // For machine translation "temperature" is left out and "chunk_size" stays. A mode that is not
  // in the table passes.
  return !isTraditional || !AI_PARAMETERS.find(({ value }) => value === mode)?.isForModels;
}

/*
 * Draws the settings for the translating service: a select, a row that folds the details away, and
 * three detail areas of which #show displays those that fit the selected service. A change in the
 * select, a press on the toggle and onSync all end in #show, except that onSync leaves the areas
 * alone while a new service is being created. The chosen service and each folded state are stored,
 * so drawing starts from storage, not from fields of this class.
 */
import { createButton, createElement } from '../../core/create-element.ts';
import { generalSettings } from '../../core/general-settings.ts';
import {
  ADD_NEW_CUSTOM_SERVICE_ID,
  engineMenuConfig,
  getValidEngineName,
  getCustomServices,
} from '../../translation/services.ts';
import { BaseSettingsModule } from '../base-module.ts';
import {
  createSection,
  createSelect,
  createTextField,
  fillSelect,
  setValue,
  type Choice,
} from '../controls.ts';
import { saveOpenField } from '../field-saving.ts';
import { BuiltInModels } from './built-in-models.ts';
import { CustomServiceManager } from './custom-service-editor.ts';
import {
  chooseDefaultService,
  cleanupAllEmptyCustomServices,
  getApiKeyText,
  getCustomService,
  getServiceName,
  saveApiKeys,
} from './custom-services.ts';

/** Chooses the service that translates, with its model and keys. */
export class TranslationServiceModule extends BaseSettingsModule {
  readonly customManager = new CustomServiceManager();
  readonly #service = createSelect({ id: 'setting-trans-engine', label: '翻译服务' });
  readonly #toggle = createButton({ className: 'service-details-toggle-btn' });
  readonly #toggleRow = createElement(
    'div',
    { id: 'service-details-toggle-container' },
    this.#toggle,
  );
  readonly #models = new BuiltInModels();
  readonly #keys = createSection('api-key-group');
  override readonly elements = [
    this.#service.group,
    this.#toggleRow,
    this.customManager.container,
    this.#models.container,
    this.#keys,
  ];

  override onInit(): void {
    const { control } = this.#service;
    control.addEventListener('change', () => {
      // The entry for a new service is not saved as the chosen one; the stored choice stays until
      // a real service is selected.
      if (control.value === ADD_NEW_CUSTOM_SERVICE_ID) {
        this.customManager.startPendingCreation();
      } else {
        this.customManager.cancelPending();
        generalSettings.service.save(control.value);
      }
      this.#show(control.value);
    });
    control.addEventListener('ao3-dropdown-action', ({ detail }) => {
      if (detail.action === 'delete') this.customManager.deleteService(detail.value);
    });
    this.#toggle.addEventListener('click', () => {
      // The key is worked out at each press, because folding is remembered per service. Without a
      // stored value the details count as unfolded, so the first press stores true.
      const key = getFoldedKey(control.value);
      GM_setValue(key, !GM_getValue(key, false));
      this.#show(control.value);
    });
  }

  override onSync(): void {
    fillSelect(this.#service.control, listServices());
    // The reader has just begun a new service, perhaps right after changing another.
    if (this.customManager.isPending) {
      setValue(this.#service.control, ADD_NEW_CUSTOM_SERVICE_ID);
      // Going on would set the select back to the stored service while the new one is still being
      // made.
      return;
    }
    // A service of the reader's own may be gone, and nothing would be translated any more.
    if (!canTranslate(getValidEngineName())) chooseDefaultService();
    // Read again, since the line before may just have replaced the stored choice.
    const service = getValidEngineName();
    setValue(this.#service.control, service);
    this.#show(service);
  }

  /**
   * Ends a creation that was only begun, as onSync would otherwise keep the select on it.
   */
  override onClose(): void {
    this.customManager.cancelPending();
    cleanupAllEmptyCustomServices();
  }

  /** Shows what can be set for a service, unless its details are folded away. */
  #show(service: string): void {
    // Has to come before the redrawing below, which replaces the key field and with it any text
    // still being typed there.
    saveOpenField();
    const { modelGmKey, requiresApiKey = false } = engineMenuConfig[service] ?? {};
    // An id without an entry in the table is taken for a service of the reader's own. The entry
    // for adding one is in the table, so the next line has to test for it separately.
    const isStoredCustom = !engineMenuConfig[service];
    const isCustom = isStoredCustom || service === ADD_NEW_CUSTOM_SERVICE_ID;
    if (isStoredCustom) this.customManager.enterEditMode(service);
    this.#models.show(service);
    if (requiresApiKey) this.#drawKeyField(service);

    const isFolded = GM_getValue(getFoldedKey(service), false);
    this.#toggle.classList.toggle('collapsed', isFolded);
    this.#toggle.ariaExpanded = String(!isFolded);
    this.#toggle.title = isFolded ? '展开' : '收起';
    // The row stays while the details are folded, or there would be no way to unfold them. It goes
    // for a built-in service without a key.
    this.#toggleRow.style.display = isCustom || requiresApiKey ? '' : 'none';
    const details: [HTMLElement, boolean][] = [
      [this.customManager.container, isCustom],
      [this.#models.container, modelGmKey !== undefined],
      [this.#keys, requiresApiKey],
    ];
    // An area needs both: its service uses it, and the details are unfolded. For a service of the
    // reader's own, only the first of the three can appear.
    for (const [element, isUsed] of details) {
      element.style.display = isUsed && !isFolded ? 'flex' : 'none';
    }
  }

  #drawKeyField(service: string): void {
    const { group } = createTextField({
      id: 'setting-input-apikey',
      label: `设置 ${engineMenuConfig[service]!.displayName} API Key`,
      placeholder: 'Key 1，Key 2，Key 3',
      value: getApiKeyText(service),
      buttonId: 'setting-btn-apikey-save',
      isSecret: true,
      isList: true,
      // Bound to the service the field was drawn for, so a save that comes after the select has
      // moved on still reaches the right keys.
      save: (text) => saveApiKeys(service, text),
    });
    this.#keys.replaceChildren(group);
  }
}

function canTranslate(service: string): boolean {
  // Has an entry in the table, so the lookup below would accept it as a working service.
  if (service === ADD_NEW_CUSTOM_SERVICE_ID) return false;
  return engineMenuConfig[service] !== undefined || getCustomService(service) !== undefined;
}

function getFoldedKey(service: string): string {
  return `service_collapsed_${service}`;
}

function listServices(): Choice[] {
  // Taken out by its key so that it ends the list, after the reader's own services, wherever it
  // stands in the table.
  const { [ADD_NEW_CUSTOM_SERVICE_ID]: addNew, ...builtIn } = engineMenuConfig;
  return [
    ...Object.entries(builtIn).map(([value, { displayName }]) => ({ value, text: displayName })),
    ...getCustomServices().map((service) => ({
      value: service.id,
      text: getServiceName(service),
      isDeletable: true,
    })),
    { value: ADD_NEW_CUSTOM_SERVICE_ID, text: addNew!.displayName },
  ];
}

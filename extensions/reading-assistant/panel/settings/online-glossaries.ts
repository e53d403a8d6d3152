/*
 * Builds the settings section for glossaries imported from web addresses. The stored metadata is
 * the source of the list: onShow fills the select from it, restores the last chosen glossary and
 * redraws the details. Importing is handed to another module, and the section refreshes on the
 * imported event, while toggling and deleting change the stored values from here and then clear
 * the glossary cache. The select's value, a glossary's address, is what viewing and deleting work
 * on.
 */
import { createButton, createElement } from '../../core/create-element.ts';
import { CUSTOM_EVENTS } from '../../core/custom-events.ts';
import { getGlossaryName, parseGlossaryUrl } from '../../translation/glossary/addresses.ts';
import { GitHubStatusManager } from '../../translation/glossary/issue-page-status.ts';
import { importOnlineGlossary } from '../../translation/glossary/online-glossaries.ts';
import { invalidateGlossaryCache } from '../../translation/glossary/rule-cache.ts';
import {
  GLOSSARY_METADATA_KEY,
  GLOSSARY_RAW_TEXT_CACHE_KEY,
  IMPORTED_GLOSSARY_KEY,
  isGlossaryEnabled,
  LAST_SELECTED_GLOSSARY_KEY,
  readMetadata,
  storeForAddress,
  type GlossaryMetadata,
} from '../../translation/glossary/stores.ts';
import { BaseSettingsModule } from '../base-module.ts';
import {
  createPseudoSelect,
  createSection,
  createSelect,
  createTextField,
  fillSelect,
  setValue,
  type Choice,
} from '../controls.ts';
import { showEntryState, type DropdownAction } from '../drop-down.ts';
import { openOnlineLibraryModal } from './glossary-library.ts';
import { openGlossaryViewModal } from './glossary-viewer.ts';

const NO_GLOSSARIES: Choice = { value: '', text: '暂无术语表', isDisabled: true };

/** Imports the glossaries that others publish, and switches, shows and deletes them. */
export class OnlineGlossaryModule extends BaseSettingsModule {
  /**
   * Addresses whose import is still running; #import ignores a second request for one of them.
   */
  readonly #importing = new Set<string>();
  readonly #address = createTextField({
    id: 'setting-input-glossary-import-url',
    label: '导入在线术语表',
    placeholder: '请输入 GitHub/jsDelivr 链接',
    buttonId: 'setting-btn-glossary-import-save',
    buttonText: '导入',
    save: (address) => void this.#import(address.trim()),
  });
  readonly #library = createPseudoSelect({
    id: 'btn-open-online-library',
    label: '浏览在线术语库',
    text: '在线术语库',
  });
  readonly #glossary = createSelect({
    id: 'setting-select-glossary-manage',
    label: '已导入的术语表',
    isLabelFixed: true,
  });
  readonly #view = createPseudoSelect({
    id: 'btn-view-imported-glossary',
    label: '查看当前术语表',
    text: '查看术语表',
  });
  readonly #facts = createElement('span', { id: 'online-glossary-info' });
  readonly #delete = createButton({
    id: 'online-glossary-delete-btn',
    className: 'online-glossary-delete-btn',
  });
  readonly #details = createElement(
    'div',
    { id: 'online-glossary-details-container', className: 'online-glossary-details' },
    this.#facts,
    this.#delete,
  );
  override readonly elements = [
    createSection(
      this.id,
      this.#address.group,
      this.#library.group,
      this.#glossary.group,
      this.#view.group,
      this.#details,
    ),
  ];

  override onInit(): void {
    const { control: glossary } = this.#glossary;
    this.#view.group.id = 'view-imported-glossary-container';
    this.#library.control.addEventListener('click', openOnlineLibraryModal);
    this.#view.control.addEventListener('click', () => openGlossaryViewModal(glossary.value));
    glossary.addEventListener('change', () => this.#showSelected());
    glossary.addEventListener('ao3-dropdown-action', ({ detail }) => this.#toggle(detail));
    this.#delete.addEventListener('click', () => {
      // Deleting takes two presses: the first sets the mark and changes the text, the second
      // deletes.
      if (this.#delete.dataset.confirming) {
        deleteGlossary(glossary.value);
        this.onShow();
      } else {
        this.#delete.dataset.confirming = 'true';
        this.#delete.textContent = '确认删除';
      }
    });
    document.addEventListener(CUSTOM_EVENTS.GLOSSARY_IMPORTED, () => this.onSync());
  }

  override onShow(): void {
    const { control: glossary } = this.#glossary;
    const glossaries = Object.entries(readMetadata());
    const choices = glossaries.map(([address, metadata]) => ({
      value: address,
      text: getGlossaryName(address),
      isEnabled: isGlossaryEnabled(metadata),
    }));
    // With nothing imported, the select is disabled and holds a single placeholder whose value is
    // empty.
    fillSelect(glossary, choices.length > 0 ? choices : [NO_GLOSSARIES]);
    glossary.disabled = choices.length === 0;
    const lastAddress = GM_getValue(LAST_SELECTED_GLOSSARY_KEY);
    // The remembered glossary may have been deleted; then the first one is chosen, and with none
    // at all the value becomes empty, which hides the details.
    const selected = choices.find(({ value }) => value === lastAddress) ?? choices[0];
    setValue(glossary, selected?.value ?? '');
    this.#showSelected();
  }

  /** Each import costs cached translations, and a slow one is pressed for again. */
  async #import(address: string): Promise<void> {
    if (!address || this.#importing.has(address)) return;
    this.#importing.add(address);
    await importOnlineGlossary(address);
    this.#importing.delete(address);
  }

  /**
   * Shows the facts of the selected glossary and remembers its address. An empty address hides the
   * view button and the details, and leaves the remembered one as it was.
   */
  #showSelected(): void {
    const address = this.#glossary.control.value;
    for (const element of [this.#view.group, this.#details]) {
      element.style.display = address ? '' : 'none';
    }
    // A confirmation begun for the glossary shown before must not count for this one, so the next
    // press asks again.
    delete this.#delete.dataset.confirming;
    this.#delete.textContent = '删除';
    if (!address) return;
    GM_setValue(LAST_SELECTED_GLOSSARY_KEY, address);
    const { version, maintainer }: GlossaryMetadata = readMetadata()[address] ?? {};
    const facts = `版本号：${version || '未知'} ，维护者：${maintainer || '未知'}`;
    this.#facts.textContent = facts;
    this.#facts.title = facts;
  }

  /**
   * Handles the switch of an entry in the drop-down, which need not be the selected one:
   * action.value is its address. Other actions, and addresses without metadata, are ignored.
   */
  #toggle(action: DropdownAction): void {
    const metadata = readMetadata()[action.value];
    if (action.action !== 'toggle' || !metadata) return;
    const enabled = !isGlossaryEnabled(metadata);
    // The old metadata is passed along with just enabled changed, so version and maintainer are
    // kept.
    storeForAddress(GLOSSARY_METADATA_KEY, action.value, { ...metadata, enabled });
    invalidateGlossaryCache();
    showEntryState(this.#glossary.control, action, enabled);
  }
}

/**
 * Removes the glossary from three stored tables, which are keyed by address, and then the status
 * entry of its repository, which is keyed by 'owner/repo'. An address that gives no location skips
 * that last table.
 */
function deleteGlossary(address: string): void {
  for (const key of [IMPORTED_GLOSSARY_KEY, GLOSSARY_METADATA_KEY, GLOSSARY_RAW_TEXT_CACHE_KEY]) {
    removeEntry(key, address);
  }
  const location = parseGlossaryUrl(address);
  if (location) removeEntry(GitHubStatusManager.CACHE_KEY, `${location.owner}/${location.repo}`);
  invalidateGlossaryCache();
}

/**
 * A missing table counts as empty, and a name that isn't in the table causes no write.
 */
function removeEntry(storedKey: string, name: string): void {
  const entries = GM_getValue<Record<string, unknown> | null>(storedKey, null) ?? {};
  if (!(name in entries)) return;
  delete entries[name];
  GM_setValue(storedKey, entries);
}

/*
 * Builds the settings section in which a reader edits glossaries of their own. A field table, a
 * store and a record list are wired together: the list passes the selected glossary and the
 * current mode to the fields, and a saved field goes back to the list as a one-property change.
 * The list's onChange clears the glossary cache. The store is initialised before the list is
 * shown, an order that onShow keeps.
 */
import { ProfileStore } from '../../core/profile-store.ts';
import { invalidateGlossaryCache } from '../../translation/glossary/rule-cache.ts';
import { CUSTOM_GLOSSARIES_KEY, type LocalGlossary } from '../../translation/glossary/stores.ts';
import { BaseSettingsModule } from '../base-module.ts';
import { createSection } from '../controls.ts';
import { RecordFields, type FieldGroup } from './record-fields.ts';
import { RecordList } from './record-list.ts';

const TERMS_EXAMPLE = '原文1：译文1，原文2：译文2';

/**
 * A group's mode has to match one of the choice values in the module below, since RecordFields
 * shows a section when its mode equals the current one.
 */
const FIELDS: FieldGroup<LocalGlossary>[] = [
  {
    mode: 'name',
    id: 'local-edit-container-name',
    fields: [
      {
        name: 'name',
        id: 'setting-local-glossary-name',
        buttonId: 'setting-btn-local-glossary-save-name',
        label: '术语表名称',
        placeholder: '术语表名称',
      },
    ],
  },
  {
    mode: 'translation',
    id: 'local-edit-container-translation',
    fields: [
      {
        name: 'sensitive',
        id: 'setting-input-local-sensitive',
        buttonId: 'setting-btn-local-sensitive-save',
        label: '区分大小写',
        placeholder: TERMS_EXAMPLE,
        isList: true,
      },
      {
        name: 'insensitive',
        id: 'setting-input-local-insensitive',
        buttonId: 'setting-btn-local-insensitive-save',
        label: '不区分大小写',
        placeholder: TERMS_EXAMPLE,
        isList: true,
      },
    ],
  },
  {
    mode: 'forbidden',
    id: 'local-edit-container-forbidden',
    fields: [
      {
        name: 'forbidden',
        id: 'setting-input-local-forbidden',
        buttonId: 'setting-btn-local-forbidden-save',
        label: '区分大小写',
        placeholder: '原文1，原文2，原文3，原文4',
        isList: true,
      },
    ],
  },
];

const glossaries = new ProfileStore<LocalGlossary>({
  listKey: CUSTOM_GLOSSARIES_KEY,
  selectedIdKey: 'ao3_local_glossary_selected_id',
  nounForNames: '术语表',
  create: createGlossary,
  createFirst: () => [createGlossary('默认')],
});

/** Edits the reader's own glossaries. */
export class LocalGlossaryModule extends BaseSettingsModule {
  /**
   * The callback reads #list when a text is saved, so it may name a field that is initialised
   * after this one. Saving the name 'A' calls update({ name: 'A' }).
   */
  readonly #fields = new RecordFields(FIELDS, (name, text) => this.#list.update({ [name]: text }));
  readonly #list = new RecordList<LocalGlossary>({
    store: glossaries,
    noun: '术语表',
    profiles: {
      id: 'setting-local-glossary-select',
      label: '当前术语表',
      createText: '新建术语表',
      hasSwitches: true,
    },
    modes: {
      id: 'setting-local-edit-mode',
      label: '本地术语表',
      choices: [
        { value: 'name', text: '术语表名称' },
        { value: 'translation', text: '翻译术语表' },
        { value: 'forbidden', text: '禁翻术语表' },
      ],
      deleteChoice: { value: 'delete', text: '删除术语表' },
      storedKey: 'ao3_local_glossary_edit_mode',
      ofNew: 'name',
    },
    draw: (glossary, mode) => this.#fields.show(glossary, mode),
    onChange: invalidateGlossaryCache,
  });
  /**
   * Has to stay below the two fields, as their groups and sections are read while the instance is
   * built.
   */
  override readonly elements = [
    createSection(this.id, ...this.#list.groups, ...this.#fields.sections),
  ];

  override onShow(): void {
    glossaries.init();
    this.#list.show();
  }
}

function createGlossary(name: string): LocalGlossary {
  // The id holds the time of creation in milliseconds, as in local_1700000000000.
  return {
    id: `local_${Date.now()}`,
    name,
    sensitive: '',
    insensitive: '',
    forbidden: '',
    enabled: true,
  };
}

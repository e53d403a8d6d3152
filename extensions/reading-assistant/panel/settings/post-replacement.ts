/*
 * Builds the settings section for the reader's rule sets that replace words in translations. A
 * record list keeps the selection and the mode, draws the matching text fields, and gets their
 * saved texts back as changes. On showing, stored sets without an on/off mark are marked first, so
 * that the list and the stored data agree. The list's onChange clears the glossary cache.
 */
import { ProfileStore } from '../../core/profile-store.ts';
import { invalidateGlossaryCache } from '../../translation/glossary/rule-cache.ts';
import {
  POST_REPLACE_EDIT_MODE_KEY,
  POST_REPLACE_RULES_KEY,
  POST_REPLACE_SELECTED_ID_KEY,
} from '../../translation/glossary/stores.ts';
import type { PostReplaceRuleSet } from '../../translation/post-replacement.ts';
import { BaseSettingsModule } from '../base-module.ts';
import { createSection } from '../controls.ts';
import { RecordFields, type FieldGroup } from './record-fields.ts';
import { RecordList } from './record-list.ts';

const FIELDS: FieldGroup<PostReplaceRuleSet>[] = [
  {
    mode: 'name',
    id: 'post-replace-container-name',
    fields: [
      {
        name: 'name',
        id: 'setting-post-replace-name',
        buttonId: 'setting-btn-post-replace-save-name',
        label: '规则名称',
        placeholder: '规则名称',
        isRequired: true,
      },
    ],
  },
  {
    mode: 'settings',
    id: 'post-replace-container-settings',
    fields: [
      {
        name: 'content',
        id: 'setting-input-post-replace',
        buttonId: 'setting-btn-post-replace-save',
        label: '译文后处理替换',
        placeholder: '译文1：替换1，译文2：替换2',
        isList: true,
      },
    ],
  },
];

const ruleSets = new ProfileStore<PostReplaceRuleSet>({
  listKey: POST_REPLACE_RULES_KEY,
  selectedIdKey: POST_REPLACE_SELECTED_ID_KEY,
  nounForNames: '规则',
  create: createRuleSet,
  // Not stored before something is typed into it: all cached translations would be lost.
  createFirst: () => [createRuleSet('默认')],
});

/** Edits what replaces a translation's words by the reader's own. */
export class PostReplaceModule extends BaseSettingsModule {
  /**
   * Runs on saving, after the instance is built, so it can use #list, which is initialised below.
   */
  readonly #fields = new RecordFields(FIELDS, (name, text) => this.#list.update({ [name]: text }));
  readonly #list = new RecordList<PostReplaceRuleSet>({
    store: ruleSets,
    noun: '替换规则',
    profiles: {
      id: 'setting-post-replace-select',
      label: '当前替换规则',
      createText: '新建替换规则',
      hasSwitches: true,
    },
    modes: {
      id: 'setting-post-replace-edit-mode',
      label: '管理替换规则',
      choices: [
        { value: 'name', text: '规则名称' },
        { value: 'settings', text: '规则设置' },
      ],
      deleteChoice: { value: 'delete', text: '删除规则' },
      storedKey: POST_REPLACE_EDIT_MODE_KEY,
      first: 'settings',
      ofNew: 'name',
    },
    draw: (ruleSet, mode) => this.#fields.show(ruleSet, mode),
    onChange: invalidateGlossaryCache,
  });
  /**
   * Reads #list and #fields at once, so it comes after both.
   */
  override readonly elements = [
    createSection(this.id, ...this.#list.groups, ...this.#fields.sections),
  ];

  override onShow(): void {
    // Comes before the list is drawn, as it may rewrite the stored sets.
    enableUnmarkedSets();
    this.#list.show();
  }
}

/** Only sets that are marked as on are applied, and the list shows the unmarked ones as on. */
function enableUnmarkedSets(): void {
  const stored = ruleSets.getAllProfiles();
  // Avoids a write and the loss of the cache when all sets are marked. An empty list passes too,
  // and so does a first set from createFirst, which is made with enabled: true.
  if (stored.every(({ enabled }) => typeof enabled === 'boolean')) return;
  // A stored false stays false; a missing or null mark becomes true.
  const marked = stored.map((ruleSet) => ({ ...ruleSet, enabled: ruleSet.enabled ?? true }));
  GM_setValue(POST_REPLACE_RULES_KEY, marked);
  invalidateGlossaryCache();
}

function createRuleSet(name: string): PostReplaceRuleSet {
  return { id: `replace_${Date.now()}`, name, content: '', enabled: true };
}

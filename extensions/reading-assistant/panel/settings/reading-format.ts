/*
 * Builds the settings section for reading formats, named profiles of spacing, size, margins and
 * indents. The record list keeps the profile and the property to adjust, and calls #draw, which
 * replaces the editor's contents with the matching control. A changed value goes through
 * #setParams into the list, whose onChange applies the formatting to the page, and the list is
 * then shown again.
 */
import type { FormatParams, FormattedRegion } from '../../core/defaults.ts';
import { applyFormatting } from '../../tools/reading-format/apply.ts';
import {
  FormattingManager,
  getIndentedRegions,
  isIndentOriginal,
  type FormattingProfile,
} from '../../tools/reading-format/profiles.ts';
import { BaseSettingsModule } from '../base-module.ts';
import {
  createPseudoSelect,
  createSection,
  createSelect,
  createTextField,
  setValue,
  type Choice,
} from '../controls.ts';
import { createSelectionModal } from '../selection-dialog.ts';
import { RecordList } from './record-list.ts';

/**
 * indentElements holds a list of regions, so it has a field of its own instead of a select of
 * values.
 */
type ValueName = Exclude<keyof FormatParams, 'indentElements'>;

/** What can be set for each value, in the order of the list. */
const VALUES: Record<ValueName, { label: string; choices: Choice[] }> = {
  letterSpacing: { label: '字间距', choices: createRange(0, 5, 0.5, 'px') },
  lineHeight: { label: '行间距', choices: createRange(0.8, 2, 0.1) },
  margins: { label: '页边距', choices: createRange(0, 40, 5, '%') },
  fontSize: { label: '文字大小', choices: createRange(50, 200, 5, '%') },
  indent: {
    label: '首行缩进',
    choices: [
      { value: 'original', text: '保持原排版' },
      { value: 'force_indent', text: '强制首行缩进' },
      { value: 'force_zero', text: '强制取消缩进' },
    ],
  },
};

const REGIONS: { id: FormattedRegion; label: string }[] = [
  { id: 'work_text', label: 'Work Text' },
  { id: 'summary', label: 'Summary' },
  { id: 'notes', label: 'Notes' },
  { id: 'comments', label: 'Comments' },
  { id: 'other', label: 'Other' },
];

/** Edits the reading formats. Each change shows in the page at once. */
export class FormattingModule extends BaseSettingsModule {
  /**
   * Starts empty; #draw fills it.
   */
  readonly #editor = createSection('setting-fmt-value-container');
  readonly #profiles = new RecordList<FormattingProfile>({
    store: FormattingManager,
    noun: '格式方案',
    profiles: { id: 'setting-fmt-profile', label: '格式方案', createText: '新建方案' },
    modes: {
      id: 'setting-fmt-property',
      label: '调整项目',
      choices: [
        ...Object.entries(VALUES).map(([value, { label }]) => ({ value, text: label })),
        { value: 'profileName', text: '方案名称' },
      ],
      deleteChoice: { value: 'deleteProfile', text: '删除方案' },
      storedKey: 'formatting_last_prop',
      ofNew: 'profileName',
    },
    draw: (profile, property) => this.#draw(profile, property),
    onChange: applyFormatting,
    onSelect: applyFormatting,
  });
  override readonly elements = [createSection(this.id, ...this.#profiles.groups, this.#editor)];

  override onShow(): void {
    this.#profiles.show();
  }

  /**
   * Any property other than 'profileName' is looked up in VALUES, so a new choice in the list
   * needs an entry there or a branch here.
   */
  #draw({ name, params }: FormattingProfile, property: string): void {
    const groups =
      property === 'profileName'
        ? [this.#createNameField(name)]
        : [this.#createValueSelect(params, property as ValueName)];
    // The regions matter just when the indent is forced one way or the other, so the original
    // layout gets no region field.
    if (property === 'indent' && !isIndentOriginal(params)) groups.push(this.#createRegionField());
    this.#editor.replaceChildren(...groups);
  }

  #createNameField(value: string): HTMLElement {
    const id = 'fmt-profile-rename-input';
    const save = (text: string) => {
      const name = text.trim();
      // Returning false refuses a blank name, and the old one stays.
      if (!name) return false;
      this.#profiles.update({ name });
    };
    return createTextField({ id, label: '方案名称', value, save }).group;
  }

  #createValueSelect(params: FormatParams, name: ValueName): HTMLElement {
    const { group, control } = createSelect({ id: 'fmt-value-select', ...VALUES[name] });
    const value = params[name];
    // A backup file may hold another value, which stays until the reader chooses one.
    if (VALUES[name].choices.some((choice) => choice.value === value)) setValue(control, value);
    control.addEventListener('change', () => this.#setParams({ [name]: control.value }));
    return group;
  }

  #createRegionField(): HTMLElement {
    const { group, control } = createPseudoSelect({
      id: 'fmt-indent-elements',
      label: '生效区域',
      text: '选择生效区域',
    });
    group.id = 'fmt-indent-elements-wrapper';
    control.addEventListener('click', () => void this.#chooseRegions());
    return group;
  }

  /**
   * Opens with the current regions ticked and stores the chosen ids. Cancelling rejects the
   * promise, and the profile stays as it is.
   */
  async #chooseRegions(): Promise<void> {
    const profile = this.#profiles.selected;
    if (!profile) return;
    const chosen = getIndentedRegions(profile.params);
    const items = REGIONS.map((region) => ({ ...region, checked: chosen.includes(region.id) }));
    try {
      const { ids } = await createSelectionModal('生效区域', items, 'export');
      this.#setParams({ indentElements: ids as FormattedRegion[] });
    } catch {
      // Cancelled.
    }
  }

  /**
   * Gives update the full params with the change merged in, so the other values are kept.
   */
  #setParams(change: Partial<FormatParams>): void {
    const params = this.#profiles.selected?.params;
    if (!params) return;
    this.#profiles.update({ params: { ...params, ...change } });
    // Draws the editor anew, since a changed indent can make the region field appear or go.
    this.#profiles.show();
  }
}

/**
 * Includes both ends. From 0.8 to 2 by 0.1 the quotient comes out just below 12, so it is rounded
 * before 1 is added, which gives 13 choices. toFixed(1) removes floating-point noise and Number
 * drops a trailing zero, so 1.0 becomes '1'. Steps finer than a tenth would be lost.
 */
function createRange(first: number, last: number, step: number, unit = ''): Choice[] {
  return Array.from({ length: Math.round((last - first) / step) + 1 }, (_, index) => {
    const value = String(Number((first + index * step).toFixed(1)));
    return { value, text: value + unit };
  });
}

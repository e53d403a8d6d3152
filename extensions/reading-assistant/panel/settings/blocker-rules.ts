/*
 * Lets the reader pick a dimension and one of its views, and draws a text field for what that view
 * sets. The path runs downwards: a new dimension refills the views, a new view redraws the fields,
 * and the fields take their values from storage. A saved field or a flipped switch is stored
 * first, and only then is the blocker refreshed.
 */
import { BlockerCache } from '../../tools/blocker/compiled-rules.ts';
import { refreshBlocker } from '../../tools/blocker/page-blocking.ts';
import {
  readSwitch,
  readText,
  saveField,
  type BlockerField,
} from '../../tools/blocker/stored-settings.ts';
import { BaseSettingsModule } from '../base-module.ts';
import {
  createActionButton,
  createActionRow,
  createSection,
  createSelect,
  createTextField,
  fillSelect,
  setValue,
  type TextField,
} from '../controls.ts';
import { saveOpenField } from '../field-saving.ts';
import { blockerDimensions, type BlockerDimension, type BlockerView } from './blocker-fields.ts';

/**
 * Used bare when a view has one field. With several, the index follows it, as in
 * input-blocker-val-0 and input-blocker-val-1.
 */
const FIELD_ID = 'input-blocker-val';
/**
 * A run of separators counts as one, so "1000--5000" splits like "1000到5000". The hyphen comes
 * first in the class to be taken literally.
 */
const RANGE_SEPARATOR = /[-－–—~～到至]+/;

/** Edits the rules by which works are hidden. The works of the open page follow at once. */
export class BlockerSettingsModule extends BaseSettingsModule {
  readonly #dimension = createSelect({
    id: 'blocker-dimension-select',
    label: '屏蔽维度',
    choices: blockerDimensions.map(({ id, text }) => ({ value: id, text })),
  });
  readonly #view = createSelect({ id: 'blocker-sub-dimension-select', label: '具体配置项' });
  readonly #inputs = createSection('blocker-input-area');
  readonly #blockerSwitch = createActionButton('btn-toggle-blocker');
  readonly #reasonsSwitch = createActionButton('btn-toggle-reasons');
  override readonly elements = [
    createSection(this.id, this.#dimension.group, this.#view.group, this.#inputs),
    createActionRow('blocker-actions-container', this.#blockerSwitch, this.#reasonsSwitch),
  ];

  override onInit(): void {
    const { control: dimension } = this.#dimension;
    const { control: view } = this.#view;
    dimension.addEventListener('change', () => {
      saveField('current_view', dimension.value);
      this.renderSubDimensions();
    });
    view.addEventListener('change', () => {
      saveField('current_sub_view', view.value);
      this.renderInput();
    });
    this.#blockerSwitch.addEventListener('click', () => this.#toggle('enabled'));
    this.#reasonsSwitch.addEventListener('click', () => this.#toggle('show_reasons'));
  }

  override onShow(): void {
    const stored = readText('current_view');
    setValue(this.#dimension.control, findById(blockerDimensions, stored).id);
    this.renderSubDimensions();
    this.updateButtonText();
  }

  override onSync(): void {
    // Nothing is lost by skipping this while hidden, since onShow reads everything again.
    if (!this.isShown) return;
    this.renderInput();
    this.updateButtonText();
  }

  renderSubDimensions(): void {
    const { views } = this.#getDimension();
    const { control } = this.#view;
    fillSelect(
      control,
      views.map(({ id, text }) => ({ value: id, text })),
    );
    setValue(control, findById(views, readText('current_sub_view')).id);
    this.renderInput();
  }

  renderInput(): void {
    // Has to come before the stored values are read and the old fields are replaced, so that text
    // still open in one of them is kept.
    saveOpenField();
    const view = findById(this.#getDimension().views, this.#view.control.value);
    const fields = view.isRange ? [createRangeField(view)] : createFields(view);
    this.#inputs.replaceChildren(...fields.map(({ group }) => group));
  }

  updateButtonText(): void {
    this.#blockerSwitch.textContent = readSwitch('enabled') ? '禁用作品屏蔽' : '启用作品屏蔽';
    this.#reasonsSwitch.textContent = readSwitch('show_reasons') ? '隐藏屏蔽原因' : '显示屏蔽原因';
  }

  #getDimension(): BlockerDimension {
    return findById(blockerDimensions, this.#dimension.control.value);
  }

  #toggle(field: 'enabled' | 'show_reasons'): void {
    saveField(field, !readSwitch(field));
    // The captions are read from storage, so this must follow the save.
    this.updateButtonText();
    refreshBlocker();
  }
}

/** A backup file can bring a choice that there isn't: the first one stands in for it. */
function findById<Entry extends { id: string }>(entries: Entry[], id: string): Entry {
  // The list must not be empty, or callers would get undefined in spite of the type.
  return entries.find((entry) => entry.id === id) ?? entries[0]!;
}

/**
 * Makes one field for each setting. Its caption is its own label, else the depth text for the two
 * filters that have one, else the name of the view.
 */
function createFields({ text, fields }: BlockerView): TextField[] {
  return fields.map(({ field, label, placeholder, isNumber = false }, index) =>
    createSavingField(
      {
        id: fields.length > 1 ? `${FIELD_ID}-${index}` : FIELD_ID,
        label: label ?? describeDepth(field) ?? text,
        placeholder,
        inputMode: isNumber ? 'numeric' : '',
        isList: !isNumber,
        value: readText(field),
      },
      (value) => saveField(field, value),
    ),
  );
}

function createRangeField({ text, fields }: BlockerView): TextField {
  // The order of the fields in the view decides which is the lower bound and which the upper.
  const [from, to] = fields.map(({ field }) => field) as [BlockerField, BlockerField];
  // With 1000 and 5000 stored the field shows "1000-5000", without an upper bound "1000", and
  // without a lower one "-5000", which splits back into the same two values.
  const end = readText(to);
  return createSavingField(
    {
      id: FIELD_ID,
      label: text,
      placeholder: fields[0]!.placeholder,
      value: readText(from) + (end && `-${end}`),
      // The keyboard for numbers may lack a hyphen.
      inputMode: 'tel',
    },
    (value) => {
      // "1000" alone leaves the second part empty, which clears the upper bound. Parts after the
      // second are dropped.
      const [first = '', second = ''] = value.split(RANGE_SEPARATOR);
      saveField(from, first.trim());
      saveField(to, second.trim());
    },
  );
}

function createSavingField(
  options: Omit<Parameters<typeof createTextField>[0], 'save'>,
  store: (value: string) => void,
): TextField {
  return createTextField({
    ...options,
    save(text) {
      store(text.trim());
      refreshBlocker();
    },
  });
}

/** The label of a filter that looks at a work's first relationships or characters only. */
function describeDepth(field: BlockerField): string | undefined {
  // Taken from the compiled rules at the moment the fields are drawn.
  const { scopeRel, scopeChar } = BlockerCache.rules.adv;
  if (field === 'adv_pairing') return describe(scopeRel, '关系标签');
  if (field === 'adv_char') return describe(scopeChar, '角色标签');
  return undefined;
}

/**
 * A depth of 1 gives "第 1 个关系标签", a depth of 3 "前 3 个关系标签".
 */
function describe(depth: number, noun: string): string {
  return depth === 1 ? `第 1 个${noun}` : `前 ${depth} 个${noun}`;
}

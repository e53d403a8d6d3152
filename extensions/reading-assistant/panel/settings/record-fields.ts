import type { Profile } from '../../core/profile-store.ts';
import { createSection, createTextField, setValue, type TextField } from '../controls.ts';

/** The text fields that one mode of a record list shows. */
export interface FieldGroup<Kind> {
  mode: string;
  id: string;
  fields: RecordField<Kind>[];
}

interface RecordField<Kind> {
  /** The value of the record that it edits. */
  name: Extract<keyof Kind, string>;
  id: string;
  buttonId: string;
  label: string;
  placeholder: string;
  isList?: boolean;
  /** An empty text is refused. */
  isRequired?: boolean;
}

type RecordControl<Kind> = TextField & { name: keyof Kind };

type StoreText<Kind> = (name: keyof Kind, text: string) => void;

/** Edits the texts of the selected record. */
export class RecordFields<Kind extends Profile> {
  readonly sections: HTMLElement[];
  readonly #fields: RecordControl<Kind>[] = [];

  constructor(groups: FieldGroup<Kind>[], store: StoreText<Kind>) {
    this.sections = groups.map(({ mode, id, fields }) => {
      const controls = fields.map((field) => createRecordField(field, store));
      this.#fields.push(...controls);
      const section = createSection(id, ...controls.map(({ group }) => group));
      section.dataset.mode = mode;
      return section;
    });
  }

  show(record: Kind, mode: string): void {
    // A record from a backup file may lack some of its texts.
    for (const { name, control } of this.#fields) setValue(control, String(record[name] ?? ''));
    for (const section of this.sections) {
      section.style.display = section.dataset.mode === mode ? 'flex' : 'none';
    }
  }
}

function createRecordField<Kind>(
  { name, isRequired, ...options }: RecordField<Kind>,
  store: StoreText<Kind>,
): RecordControl<Kind> {
  const field = createTextField({
    ...options,
    save(typed) {
      // Blanks around the terms of a list can be meant.
      const text = name === 'name' ? typed.trim() : typed;
      if (isRequired && !text) return false;
      store(name, text);
      setValue(field.control, text);
    },
  });
  return { name, ...field };
}

import { createSection, createTextField, setValue, type TextField } from '../controls.ts';
import type { Profile } from '../profile-store.ts';

/** The text fields that one mode of a record list shows. */
export interface FieldGroup<Kind> {
  mode: string;
  id: string;
  fields: {
    /** The value of the record that it edits. */
    name: Extract<keyof Kind, string>;
    id: string;
    buttonId: string;
    label: string;
    placeholder: string;
    isList?: boolean;
  }[];
}

/** Edits the texts of the selected record. */
export class RecordFields<Kind extends Profile> {
  readonly sections: HTMLElement[];
  readonly #fields: (TextField & { name: keyof Kind })[];

  /** `save` gives the text that the field then shows, or nothing when it refuses the typed one. */
  constructor(
    groups: FieldGroup<Kind>[],
    save: (name: keyof Kind, text: string) => string | undefined,
  ) {
    this.#fields = [];
    this.sections = groups.map(({ mode, id, fields }) => {
      const controls = fields.map(({ name, ...options }) => ({
        name,
        ...createTextField(options),
      }));
      this.#fields.push(...controls);
      const section = createSection(id, ...controls.map(({ group }) => group));
      section.dataset.mode = mode;
      return section;
    });
    for (const { name, control, button } of this.#fields) {
      button.addEventListener('click', (event) => {
        const text = save(name, control.value);
        if (text === undefined) event.preventDefault();
        else setValue(control, text);
      });
    }
  }

  show(record: Kind, mode: string): void {
    // A record from a backup file may lack some of its texts.
    for (const { name, control } of this.#fields) setValue(control, String(record[name] ?? ''));
    for (const section of this.sections) {
      section.style.display = section.dataset.mode === mode ? 'flex' : 'none';
    }
  }
}

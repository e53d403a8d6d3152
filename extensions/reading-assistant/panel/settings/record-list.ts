import { askToDelete } from '../confirm-dialog.ts';
import { createSelect, fillSelect, setValue, type Choice } from '../controls.ts';
import { showEntryState, type DropdownAction } from '../drop-down.ts';
import { saveOpenField } from '../field-saving.ts';
import type { Profile, ProfileStore } from '../../core/profile-store.ts';

interface RecordListOptions<Kind extends Profile> {
  store: ProfileStore<Kind>;
  /** What a profile is called in the question before it is deleted. */
  noun: string;
  /** The select of profiles, whose last entry makes a new one. */
  profiles: { id: string; label: string; createText: string; hasSwitches?: boolean };
  /** The select of what to edit, whose last entry deletes the profile. */
  modes: {
    id: string;
    label: string;
    choices: Choice[];
    deleteChoice: Choice;
    storedKey: string;
    first: string;
    /** Edits the name, which a new profile needs first. */
    name: string;
  };
  /** Shows the controls of a mode with the values of a profile. */
  draw: (profile: Kind, mode: string) => void;
  /** After every change of the stored profiles. */
  onChange: () => void;
  /** After another profile has been selected. */
  onSelect?: () => void;
}

const CREATE = 'create_new';

/** The two selects by which a reader keeps several profiles of a kind and edits one of them. */
export class RecordList<Kind extends Profile> {
  readonly groups: HTMLElement[];
  readonly #options: RecordListOptions<Kind>;
  readonly #profileSelect: HTMLSelectElement;
  readonly #modeSelect: HTMLSelectElement;

  constructor(options: RecordListOptions<Kind>) {
    const { id, label, choices, deleteChoice } = options.modes;
    const profiles = createSelect(options.profiles);
    const modes = createSelect({ id, label, choices: [...choices, deleteChoice] });
    this.groups = [profiles.group, modes.group];
    this.#options = options;
    this.#profileSelect = profiles.control;
    this.#modeSelect = modes.control;

    profiles.control.addEventListener('change', () => this.#select(profiles.control.value));
    profiles.control.addEventListener('ao3-dropdown-action', ({ detail }) => this.#toggle(detail));
    modes.control.addEventListener('change', () => {
      if (modes.control.value === deleteChoice.value) void this.#delete();
      else this.#openMode(modes.control.value);
    });
  }

  /** Draws everything by what is stored. */
  show(): void {
    saveOpenField();
    const { store, modes, draw } = this.#options;
    store.init();
    const profile = store.getCurrentProfile();
    if (!profile) return;
    store.setCurrentId(profile.id);
    const storedMode = GM_getValue(modes.storedKey);
    const mode = modes.choices.find(({ value }) => value === storedMode)?.value ?? modes.first;
    this.#fillProfiles(profile.id);
    setValue(this.#modeSelect, mode);
    draw(profile, mode);
  }

  /** The shown profile, unless another page has deleted it. */
  get selected(): Kind | undefined {
    return this.#find(this.#profileSelect.value);
  }

  /** Stores new values of the selected profile. */
  update(values: Partial<Kind>): void {
    const profile = this.selected;
    const isChange = (name: keyof Kind) => profile?.[name] !== values[name];
    // Fields are saved whenever they are left, and a change costs earlier translations.
    if (!profile || !(Object.keys(values) as (keyof Kind)[]).some(isChange)) return;
    this.#options.store.saveProfile({ ...profile, ...values });
    this.#fillProfiles(profile.id);
    this.#options.onChange();
  }

  #find(wantedId: string): Kind | undefined {
    return this.#options.store.getAllProfiles().find(({ id }) => id === wantedId);
  }

  #fillProfiles(selectedId: string): void {
    const { store, profiles } = this.#options;
    const choices = store.getAllProfiles().map(({ id, name, enabled }): Choice => ({
      value: id,
      text: name,
      isEnabled: profiles.hasSwitches ? enabled !== false : undefined,
    }));
    fillSelect(this.#profileSelect, [...choices, { value: CREATE, text: profiles.createText }]);
    setValue(this.#profileSelect, selectedId);
  }

  #select(id: string): void {
    const { store, modes, onChange, onSelect } = this.#options;
    if (id === CREATE) {
      store.setCurrentId(store.createProfile());
      onChange();
      this.#openMode(modes.name);
    } else {
      store.setCurrentId(id);
      onSelect?.();
      this.show();
    }
  }

  #toggle(action: DropdownAction): void {
    const profile = this.#find(action.value);
    if (action.action !== 'toggle' || !profile) return;
    const enabled = profile.enabled === false;
    this.#options.store.saveProfile({ ...profile, enabled });
    showEntryState(this.#profileSelect, action, enabled);
    this.#options.onChange();
  }

  #openMode(mode: string): void {
    GM_setValue(this.#options.modes.storedKey, mode);
    this.show();
  }

  async #delete(): Promise<void> {
    const { store, noun, modes, onChange } = this.#options;
    const profile = this.selected;
    if (profile && (await askToDelete(`${profile.name} ${noun}`))) {
      store.deleteProfile(profile.id);
      onChange();
      this.#openMode(modes.name);
    } else {
      this.show();
    }
  }
}

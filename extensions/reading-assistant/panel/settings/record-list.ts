import type { Profile, ProfileStore } from '../../core/profile-store.ts';
import { askToDelete } from '../confirm-dialog.ts';
import { createSelect, fillSelect, setValue, type Choice } from '../controls.ts';
import { showEntryState, type DropdownAction } from '../drop-down.ts';
import { saveOpenField } from '../field-saving.ts';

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
    /** Leaves out those that a profile has no use for. */
    isOffered?: (mode: string, profile: Kind) => boolean;
    deleteChoice: Choice;
    storedKey: string;
    /** What a new reader sees; else the first choice. */
    first?: string;
    /** Where a new profile begins. */
    ofNew: string;
    /** Where a deletion that was called off leads; else back to the mode before. */
    afterCancel?: string;
  };
  /** Shows the controls of a mode with the values of a profile. */
  draw: (profile: Kind, mode: string) => void;
  /** After every change of the stored profiles. */
  onChange?: () => void;
  /** After another profile has been selected. */
  onSelect?: () => void;
}

const CREATE = 'create_new';

/** The two selects by which a reader keeps several profiles of a kind and edits one of them. */
export class RecordList<Kind extends Profile> {
  /** Can give way to another list of the same kind, before it is shown. */
  store: ProfileStore<Kind>;
  readonly groups: [profiles: HTMLElement, modes: HTMLElement];
  readonly #options: RecordListOptions<Kind>;
  readonly #profileSelect: HTMLSelectElement;
  readonly #modeSelect: HTMLSelectElement;

  constructor(options: RecordListOptions<Kind>) {
    const profiles = createSelect(options.profiles);
    const modes = createSelect({ id: options.modes.id, label: options.modes.label });
    this.store = options.store;
    this.groups = [profiles.group, modes.group];
    this.#options = options;
    this.#profileSelect = profiles.control;
    this.#modeSelect = modes.control;

    profiles.control.addEventListener('change', () => this.#select(profiles.control.value));
    profiles.control.addEventListener('ao3-dropdown-action', ({ detail }) => this.#toggle(detail));
    modes.control.addEventListener('change', () => {
      if (modes.control.value === options.modes.deleteChoice.value) void this.#delete();
      else this.#openMode(modes.control.value);
    });
  }

  /** Draws everything by what is stored. */
  show(): void {
    saveOpenField();
    const profile = this.store.getCurrentProfile();
    this.store.setCurrentId(profile.id);
    this.#fillProfiles(profile.id);
    this.#options.draw(profile, this.#showModes(profile));
  }

  /** The shown profile, unless another page has deleted it. */
  get selected(): Kind | null {
    return this.store.getProfile(this.#profileSelect.value);
  }

  /** Stores new values of the selected profile. */
  update(values: Partial<Kind>): void {
    const profile = this.selected;
    const isChange = (name: keyof Kind) => profile?.[name] !== values[name];
    // Fields are saved whenever they are left, and a change costs earlier translations.
    if (!profile || !(Object.keys(values) as (keyof Kind)[]).some(isChange)) return;
    this.store.saveProfile({ ...profile, ...values });
    this.#fillProfiles(profile.id);
    this.#options.onChange?.();
  }

  #fillProfiles(selectedId: string): void {
    const { profiles } = this.#options;
    const choices = this.store.getAllProfiles().map(({ id, name, enabled }): Choice => ({
      value: id,
      text: name,
      isEnabled: profiles.hasSwitches ? enabled !== false : undefined,
    }));
    fillSelect(this.#profileSelect, [...choices, { value: CREATE, text: profiles.createText }]);
    setValue(this.#profileSelect, selectedId);
  }

  /** Gives the mode to show: the one that was opened last, where the profile has it. */
  #showModes(profile: Kind): string {
    const { choices, isOffered, deleteChoice, storedKey, first } = this.#options.modes;
    const offered = choices.filter(({ value }) => isOffered?.(value, profile) ?? true);
    const last = this.store.isPermanent(profile) ? [] : [deleteChoice];
    fillSelect(this.#modeSelect, [...offered, ...last]);
    const stored = GM_getValue(storedKey, first);
    const { value: mode } = offered.find(({ value }) => value === stored) ?? offered[0]!;
    setValue(this.#modeSelect, mode);
    if (mode !== stored) GM_setValue(storedKey, mode);
    return mode;
  }

  #select(id: string): void {
    const { modes, onChange, onSelect } = this.#options;
    if (id === CREATE) {
      this.store.setCurrentId(this.store.createProfile());
      onChange?.();
      this.#openMode(modes.ofNew);
    } else {
      this.store.setCurrentId(id);
      onSelect?.();
      this.show();
    }
  }

  #toggle(action: DropdownAction): void {
    const profile = this.store.getProfile(action.value);
    if (action.action !== 'toggle' || !profile) return;
    const enabled = profile.enabled === false;
    this.store.saveProfile({ ...profile, enabled });
    showEntryState(this.#profileSelect, action, enabled);
    this.#options.onChange?.();
  }

  #openMode(mode: string): void {
    GM_setValue(this.#options.modes.storedKey, mode);
    this.show();
  }

  async #delete(): Promise<void> {
    const { noun, modes, onChange } = this.#options;
    const profile = this.selected;
    if (profile && (await askToDelete(`${profile.name} ${noun}`))) {
      this.store.deleteProfile(profile.id);
      onChange?.();
      this.#openMode(modes.ofNew);
    } else if (modes.afterCancel) {
      this.#openMode(modes.afterCancel);
    } else {
      this.show();
    }
  }
}

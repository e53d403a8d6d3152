/** One of several sets of the reader's own: a reading format, a glossary, a set of rules. */
export interface Profile {
  id: string;
  name: string;
  /** Only false switches it off. Some kinds have no switch. */
  enabled?: boolean;
}

interface ProfileStoreOptions<Kind extends Profile> {
  /** Stored keys of the list and of the selected profile's id. */
  listKey: string;
  selectedIdKey: string;
  /** New profiles are called by this word and a number. */
  nounForNames: string;
  create: (name: string) => Kind;
  /** The only profile of a new reader. */
  createFirst: () => Kind;
}

/**
 * A stored list of profiles, one of which is selected. Nothing is kept in memory, so a change that
 * another page made holds from the next call on.
 */
export class ProfileStore<Kind extends Profile> {
  readonly #options: ProfileStoreOptions<Kind>;

  constructor(options: ProfileStoreOptions<Kind>) {
    this.#options = options;
  }

  /** The list is never left empty. */
  init(): void {
    if (this.getAllProfiles().length > 0) return;
    const first = this.#options.createFirst();
    this.#saveAll([first]);
    this.setCurrentId(first.id);
  }

  getAllProfiles(): Kind[] {
    const stored = GM_getValue(this.#options.listKey);
    return Array.isArray(stored) ? stored : [];
  }

  /** The first one stands in for a selected profile that is gone. */
  getCurrentProfile(): Kind | undefined {
    const profiles = this.getAllProfiles();
    const selectedId = GM_getValue(this.#options.selectedIdKey);
    return profiles.find(({ id }) => id === selectedId) ?? profiles[0];
  }

  /** Replaces the stored profile of the same id; false when there is none. */
  saveProfile(profile: Kind): boolean {
    const profiles = this.getAllProfiles();
    const index = profiles.findIndex(({ id }) => id === profile.id);
    if (index < 0) return false;
    this.#saveAll(profiles.with(index, profile));
    return true;
  }

  /** Adds a profile, which is not selected yet, and returns its id. */
  createProfile(): string {
    const profiles = this.getAllProfiles();
    const profile = this.#options.create(nextName(this.#options.nounForNames, profiles));
    this.#saveAll([...profiles, profile]);
    return profile.id;
  }

  /** Selects the first of the profiles that are left and returns its id. */
  deleteProfile(deletedId: string): string {
    const [first = this.#options.createFirst(), ...others] = this.getAllProfiles().filter(
      ({ id }) => id !== deletedId,
    );
    this.#saveAll([first, ...others]);
    this.setCurrentId(first.id);
    return first.id;
  }

  setCurrentId(id: string): void {
    const { selectedIdKey } = this.#options;
    if (GM_getValue(selectedIdKey) !== id) GM_setValue(selectedIdKey, id);
  }

  #saveAll(profiles: Kind[]): void {
    GM_setValue(this.#options.listKey, profiles);
  }
}

/** The noun with the number after the highest one that a name has. */
export function nextName(noun: string, profiles: Profile[]): string {
  const numbers = profiles.map(({ name }) => {
    const number = name.startsWith(`${noun} `) ? name.slice(noun.length + 1) : '';
    return /^\d+$/.test(number) ? Number(number) : 0;
  });
  return `${noun} ${Math.max(0, ...numbers) + 1}`;
}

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
  /** Where several lists share the two keys, each as a member of their values: this one's. */
  member?: string;
  /** New profiles are called by this word and a number. */
  nounForNames: string;
  create: (name: string) => Kind;
  /** Those of a new reader. */
  createFirst: () => Kind[];
  /** Whether it has to stay. */
  isPermanent?: (profile: Kind) => boolean;
}

/**
 * A stored list of profiles, one of which is selected. Nothing that is stored is kept in memory, so a
 * change that another page made holds from the next call on.
 */
export class ProfileStore<Kind extends Profile> {
  readonly #options: ProfileStoreOptions<Kind>;
  /** Stands for an empty list, and is stored with the first change. */
  #first: Kind[] | undefined;

  constructor(options: ProfileStoreOptions<Kind>) {
    this.#options = options;
  }

  /** Stores the first profiles of a new reader; false for any other. */
  init(): boolean {
    if (this.#readList().length > 0) return false;
    const profiles = this.getAllProfiles();
    this.saveAll(profiles);
    this.setCurrentId(profiles[0]!.id);
    return true;
  }

  /** Never empty. */
  getAllProfiles(): Kind[] {
    const stored = this.#readList();
    return stored.length > 0 ? stored : (this.#first ??= this.#options.createFirst());
  }

  getProfile(wantedId: string): Kind | null {
    return this.getAllProfiles().find(({ id }) => id === wantedId) ?? null;
  }

  /** The first one stands in for a selected profile that is gone. */
  getCurrentProfile(): Kind {
    const profiles = this.getAllProfiles();
    const selectedId = this.#read(this.#options.selectedIdKey);
    return profiles.find(({ id }) => id === selectedId) ?? profiles[0]!;
  }

  /** Replaces the stored profile of the same id; false when there is none. */
  saveProfile(profile: Kind): boolean {
    const profiles = this.getAllProfiles();
    const index = profiles.findIndex(({ id }) => id === profile.id);
    if (index < 0) return false;
    this.saveAll(profiles.with(index, profile));
    return true;
  }

  /** Adds a profile, which is not selected yet, and returns its id. */
  createProfile(name?: string): string {
    const { create, nounForNames } = this.#options;
    const profiles = this.getAllProfiles();
    const profile = create(name ?? nextName(nounForNames, profiles));
    this.saveAll([...profiles, profile]);
    return profile.id;
  }

  /** Selects the first of the profiles that are left and returns its id; false if it has to stay. */
  deleteProfile(deletedId: string): string | false {
    const profiles = this.getAllProfiles();
    if (profiles.some((profile) => profile.id === deletedId && this.isPermanent(profile))) {
      return false;
    }
    const others = profiles.filter(({ id }) => id !== deletedId);
    const left = others.length > 0 ? others : this.#options.createFirst();
    this.saveAll(left);
    this.setCurrentId(left[0]!.id);
    return left[0]!.id;
  }

  isPermanent(profile: Kind): boolean {
    return this.#options.isPermanent?.(profile) ?? false;
  }

  setCurrentId(id: string): void {
    const { selectedIdKey } = this.#options;
    if (this.#read(selectedIdKey) !== id) this.#write(selectedIdKey, id);
  }

  protected saveAll(profiles: Kind[]): void {
    this.#write(this.#options.listKey, profiles);
  }

  #readList(): Kind[] {
    const stored = this.#read(this.#options.listKey);
    return Array.isArray(stored) ? stored : [];
  }

  #read(key: string): unknown {
    const { member } = this.#options;
    return member === undefined
      ? GM_getValue(key)
      : GM_getValue<Record<string, unknown> | null>(key, null)?.[member];
  }

  #write(key: string, value: unknown): void {
    const { member } = this.#options;
    GM_setValue(
      key,
      member === undefined ? value : { ...GM_getValue<object>(key, {}), [member]: value },
    );
  }
}

/** The noun with the number after the highest one that a name has. */
function nextName(noun: string, profiles: Profile[]): string {
  const numbers = profiles.map(({ name }) => {
    const number = name.startsWith(`${noun} `) ? name.slice(noun.length + 1) : '';
    return /^\d+$/.test(number) ? Number(number) : 0;
  });
  return `${noun} ${Math.max(0, ...numbers) + 1}`;
}

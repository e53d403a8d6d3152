/**
 * Texts that are typed and not applied yet, of a data file or of single sites. They belong to the
 * user, so they outlive the page: phones drop its tab while one looks at the site.
 */
export class Draft {
  readonly #name: string;

  constructor(file: string, sites: readonly string[] = []) {
    this.#name = [file, ...sites].join('\n');
  }

  /** Null when nothing is typed. */
  get text(): string | null {
    return drafts.get(this.#name) ?? null;
  }

  keep(text: string): void {
    drafts.set(this.#name, text);
    try {
      localStorage.setItem(this.#name, text);
    } catch (error) {
      console.error('The draft is lost when its page closes', error);
    }
  }

  drop(): void {
    drafts.delete(this.#name);
    localStorage.removeItem(this.#name);
  }
}

const drafts = new Map<string, string>(Object.entries(localStorage));

/** For which sites there are drafts beside that of the whole file. */
export function getDraftedSites(file: string): string[][] {
  return [...drafts.keys()]
    .map((name) => name.split('\n'))
    .filter(([draftFile, ...sites]) => draftFile === file && sites.length > 0)
    .map(([, ...sites]) => sites);
}

import type { BackupCategory } from './backup-file.ts';
import type { DraftStore } from './draft-store.ts';

/** What the sections of one import share. */
export interface ImportRun {
  /** The file's sections by category. */
  data: Partial<Record<BackupCategory, unknown>>;
  store: DraftStore;
  categories: string[];
  /** Else what is stored stays, and the file adds to it. */
  isOverwrite: boolean;
  /** From the ids that records have in the file, which can name anything, to those they have now. */
  serviceIds: Map<unknown, string>;
  glossaryIds: Map<unknown, string>;
  ruleSetIds: Map<unknown, string>;
  /** What was done, for the user. */
  log: string[];
}

export type ImportSection = (run: ImportRun) => void;

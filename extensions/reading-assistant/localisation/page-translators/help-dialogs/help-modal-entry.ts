import type { PageType } from '../../page-type.ts';

/** One help text of the site, in Chinese. */
export interface HelpModalEntry {
  name: string;
  /** The English titles by which the open dialog is known; the site renames dialogs. */
  keys: string[];
  title: string;
  /** Fixed markup. */
  body: string;
  /** The only type of page on which it is opened. */
  pageType?: PageType;
}

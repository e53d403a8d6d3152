/** What the settings panel starts and ends in the page. */
export interface PageTranslation {
  /** Places the translate buttons that are missing. */
  placeButtons: () => void;
  /** Ends all runs and makes the page as the site had it: texts, tags, titles, without buttons. */
  clear: () => void;
}

/**
 * Given by the entry point before it starts the panel, which offers the switch for translations and
 * the change of their mode only then.
 */
export const pageTranslation: Partial<PageTranslation> = {};

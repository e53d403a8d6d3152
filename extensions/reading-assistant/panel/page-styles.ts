import pageStyles from './page-styles.css';

/** Gives the marks that the assistant leaves in the site's page their looks. */
export function initGlobalStyles(): void {
  GM_addStyle(pageStyles);
}

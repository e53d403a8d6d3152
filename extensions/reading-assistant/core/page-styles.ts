import pageStyles from './page-styles.css';

let isStyled = false;

/** Gives the marks that the assistant leaves in the site's page their looks. */
export function initGlobalStyles(): void {
  if (isStyled) return;
  isStyled = true;
  GM_addStyle(pageStyles);
}

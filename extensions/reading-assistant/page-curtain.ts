/** Keeps the page out of sight until its first part is in Chinese. */
const CURTAIN_ID = 'yarrowen-curtain';
/** Slow phones need most of it: they would show English first, then the same again in Chinese. */
const LONGEST_WAIT_MS = 1000;

export function hidePage(): void {
  const curtain = document.createElement('style');
  curtain.id = CURTAIN_ID;
  // What is hidden by other means cannot take the focus, which the site gives to some fields.
  curtain.textContent = ':root > body { opacity: 0 !important }';
  document.documentElement.append(curtain);
  setTimeout(showPage, LONGEST_WAIT_MS);
}

export function showPage(): void {
  document.getElementById(CURTAIN_ID)?.remove();
}

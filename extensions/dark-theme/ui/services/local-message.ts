/** A text in the browser's language, or the key where there is none. */
export function getLocalMessage(key: string): string {
  return browser.i18n.getMessage(key) || key;
}

/**
 * Has what this page wrote stored, and brings its values up to date: a page in the background keeps old
 * ones. Who changes a stored list after waiting for something waits for this too, or undoes what
 * other pages have stored meanwhile. False when something could not be stored, of which a reader who
 * has done anything in the page has been told.
 */
export async function settleStoredValues(): Promise<boolean> {
  // Userscript managers see to it themselves.
  return typeof GM_settleValues === 'function' ? GM_settleValues() : true;
}

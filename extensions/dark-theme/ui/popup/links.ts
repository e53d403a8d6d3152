const SECONDARY_BUTTON = 2;

/** A link opens in a tab, and the popup, which Firefox would leave open above it, closes. */
export function fixNotClosingPopupOnNavigation(): void {
  document.addEventListener('click', (event) => {
    if (event.defaultPrevented || event.button === SECONDARY_BUTTON) return;
    const address = (event.target as Element).closest('a')?.getAttribute('href');
    if (!address) return;
    event.preventDefault();
    void browser.tabs.create({ url: address });
    window.close();
  });
}

/**
 * Sets the toolbar button's picture and badge through browser.browserAction, keeping no state of
 * its own.
 */
const iconPaths = {
  activeDark: { 19: '../icons/nx_active_19.png', 38: '../icons/nx_active_38.png' },
  activeLight: { 19: '../icons/nx_active_light_19.png', 38: '../icons/nx_active_light_38.png' },
};

const BADGE_COLOR = '#e96c4c';

/** The toolbar button, the same in every tab. Android's browsers lack some of its operations. */
export class IconManager {
  static setIcon({ isActive }: { isActive: boolean }): void {
    const path = isActive ? iconPaths.activeDark : iconPaths.activeLight;
    // Where the operation is missing, nothing happens. Given both sizes, the browser picks the one
    // that suits the screen.
    void browser.browserAction.setIcon?.({ path });
  }

  static showBadge(text: string): void {
    void browser.browserAction.setBadgeBackgroundColor?.({ color: BADGE_COLOR });
    void browser.browserAction.setBadgeText?.({ text });
  }

  static hideBadge(): void {
    void browser.browserAction.setBadgeText?.({ text: '' });
  }
}

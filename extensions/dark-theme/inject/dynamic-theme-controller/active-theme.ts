import type { ThemeRecord } from '../../shared/settings.ts';
import type { DynamicThemeFixRecord } from '../../shared/site-fixes/records.ts';

/** What the dynamic theme renders by. Late work reads it anew, so that it never brings old colours. */
export interface ActiveTheme {
  readonly theme: ThemeRecord;
  /** The fix that the site needs, if any. */
  readonly fix: Readonly<DynamicThemeFixRecord> | null;
  readonly isIFrame: boolean;
}

let activeTheme: ActiveTheme | null = null;

export function setActiveTheme(theme: ActiveTheme | null): void {
  activeTheme = theme;
}

export function getActiveTheme(): ActiveTheme | null {
  return activeTheme;
}

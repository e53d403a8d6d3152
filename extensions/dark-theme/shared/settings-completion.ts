import { DEFAULT_SETTINGS, DEFAULT_THEME } from './settings.ts';
import type { SettingsChange, ThemeRecord } from './settings.ts';

/**
 * Adds the members that themes, automation, active hours and location lack: older versions and
 * settings files may leave some out. Settings that are missing themselves stay missing.
 */
export function fillDefaults(settings: SettingsChange): SettingsChange {
  const { theme, automation, time, location, presets, customThemes } = settings;
  return {
    ...settings,
    ...(theme && { theme: { ...DEFAULT_THEME, ...theme } }),
    ...(automation && { automation: { ...DEFAULT_SETTINGS.automation, ...automation } }),
    ...(time && { time: { ...DEFAULT_SETTINGS.time, ...time } }),
    ...(location && { location: { ...DEFAULT_SETTINGS.location, ...location } }),
    ...(presets && { presets: presets.map(fillTheme) }),
    ...(customThemes && { customThemes: customThemes.map(fillTheme) }),
  };
}

function fillTheme<T extends { theme: ThemeRecord }>(record: T): T {
  return { ...record, theme: { ...DEFAULT_THEME, ...record.theme } };
}

import { fillDefaults } from './settings-completion.ts';
import { validateSettings } from './settings-validation.ts';
import type { SettingsChange } from './settings.ts';

/** What to change, or what to tell the user. */
export type SettingsFileContent =
  | { change: SettingsChange; failure?: undefined }
  | { change?: undefined; failure: string };

/** Reads a file of exported settings; null stands for one that could not be opened. */
export function readSettingsFile(text: string | null): SettingsFileContent {
  let content: unknown;
  try {
    content = JSON.parse(text ?? 'null');
  } catch (error) {
    console.error('Could not read imported settings', error);
    return { failure: 'Failed to read file' };
  }
  const { settings, errors } = validateSettings(content);
  const [firstError] = errors;
  if (firstError === undefined) return { change: fillDefaults(settings) };

  console.error('Could not validate imported settings', errors, text, content);
  const summary =
    errors.length === 1 ? firstError : `${errors.length} errors, including ${firstError}`;
  return { failure: `The given file has incorrect JSON: ${summary}` };
}

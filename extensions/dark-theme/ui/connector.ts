import type { DevToolsConfigType, DevToolsDataRecord, UIDataRecord } from '../shared/ui-data.ts';
import type { LoadConfigOptions } from '../shared/messages.ts';
import type { SettingsChange, ThemeChange } from '../shared/settings.ts';

/** A page's way to the background. */
export interface Connector {
  getData(): Promise<UIDataRecord>;
  getDevToolsData(): Promise<DevToolsDataRecord>;
  subscribeToChanges(callback: (data: UIDataRecord) => void): void;
  changeSettings(settings: SettingsChange): void;
  setTheme(theme: ThemeChange): void;
  toggleActiveTab(): void;
  markNewsAsRead(ids: string[]): void;
  markNewsAsDisplayed(ids: string[]): void;
  loadConfig(options: LoadConfigOptions): void;
  applyDevFixes(type: DevToolsConfigType, text: string): Promise<void>;
  resetDevFixes(type: DevToolsConfigType): void;
  hideHighlights(ids: string[]): Promise<void>;
  /** Gives the shortcut then in force, or null. */
  setShortcut(command: string, shortcut: string): Promise<string | null>;
  disconnect(): void;
}

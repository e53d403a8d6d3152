/*
 * Turns a command's name into a change of the settings; an unknown name does nothing. The new
 * values derive from those held in UserStorage and Automation, so the settings have to be loaded
 * before a command runs.
 */
import { isPDF } from '../shared/page-eligibility.ts';
import { ThemeEngine } from '../shared/settings.ts';
import { Automation } from './automation.ts';
import { changeSettings, setTheme, toggleActiveTab } from './settings-changes.ts';
import { TabManager } from './tab-manager.ts';
import { UserStorage } from './user-storage.ts';

/** Runs a command of the keyboard or the context menu; the address is that of the clicked frame. */
export async function runCommand(command: string, frameURL?: string): Promise<void> {
  switch (command) {
    case 'toggle':
      await toggleExtension();
      break;
    case 'addSite':
      await toggleSite(frameURL ?? (await TabManager.getActiveTabURL()));
      break;
    case 'switchEngine':
      setTheme({ engine: getNextEngine(UserStorage.settings.theme.engine) });
      break;
  }
}

/** A choice by hand ends the automation. */
async function toggleExtension(): Promise<void> {
  // Flips what is in effect, not the stored switch: if that is off but the automation says
  // 'turn-on', false is written. Left enabled, the automation would go on overriding the choice.
  await changeSettings({
    enabled: !Automation.isExtensionSwitchedOn(),
    automation: { ...UserStorage.settings.automation, enabled: false },
  });
}

async function toggleSite(url: string): Promise<void> {
  if (isPDF(url)) await changeSettings({ enableForPDF: !UserStorage.settings.enableForPDF });
  else await toggleActiveTab();
}

function getNextEngine(engine: ThemeEngine): ThemeEngine {
  const engines = Object.values(ThemeEngine);
  // The remainder wraps the last engine round to the first. An unknown engine has index -1, which
  // also leads to the first.
  return engines[(engines.indexOf(engine) + 1) % engines.length]!;
}

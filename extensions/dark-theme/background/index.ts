/*
 * Starts the background and has installations and updates noted in both the local and synced
 * storage.
 */
import { Extension } from './extension.ts';
import { writeInstallationVersion } from './installation-record.ts';

void Extension.start();

browser.runtime.onInstalled.addListener((details) => {
  void writeInstallationVersion(browser.storage.local, details);
  void writeInstallationVersion(browser.storage.sync, details);
});

const INSTALLATION_KEY = 'installation';

export interface InstallationRecord {
  /** Milliseconds since the epoch. */
  date: number;
  reason: string;
  version: string;
}

interface InstallationDetails {
  reason: string;
  previousVersion?: string;
}

/** Notes in the area when and how the extension came here, once: later updates leave it alone. */
export async function writeInstallationVersion(
  area: browser.storage.StorageArea,
  { reason, previousVersion }: InstallationDetails,
): Promise<void> {
  try {
    const { [INSTALLATION_KEY]: stored } = await area.get(INSTALLATION_KEY);
    if (stored?.version) return;
    const record: InstallationRecord = {
      date: Date.now(),
      reason,
      version: previousVersion ?? browser.runtime.getManifest().version,
    };
    await area.set({ [INSTALLATION_KEY]: record });
  } catch {
    // Nothing depends on the record, and the next update tries again.
  }
}

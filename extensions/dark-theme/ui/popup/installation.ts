/** Empty when the background has not noted the installation. */
export interface InstallationData {
  date?: number;
  reason?: string;
  version?: string;
}

export async function getInstallationData(): Promise<InstallationData> {
  try {
    const { installation } = await browser.storage.local.get({ installation: {} });
    return installation?.version ? installation : {};
  } catch (error) {
    console.error(error);
    return {};
  }
}

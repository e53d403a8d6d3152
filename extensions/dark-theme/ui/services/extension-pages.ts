import { isMobile } from '../../shared/platform.ts';

type PageName = 'options' | 'devtools' | 'stylesheet-editor';

/**
 * Shows another page of the extension, and closes the one that asks for it. The fragment of its
 * address tells the page what to show; if it is open already, it hears of a new one.
 */
export async function openExtensionPage(name: PageName, fragment = ''): Promise<void> {
  const url = browser.runtime.getURL(`/ui/${name}/index.html`);
  const tab = await getExtensionPageTab(url);
  // Nothing is left here to wait for it.
  if (tab) bringToFront(tab, fragment && url + fragment);
  else void openPage(name, url + fragment);
  window.close();
}

export async function getExtensionPageTab(url: string): Promise<browser.tabs.Tab | null> {
  const [tab] = await browser.tabs.query({ url });
  return tab ?? null;
}

function bringToFront({ id, windowId }: browser.tabs.Tab, newURL: string): void {
  void browser.tabs.update(id!, { active: true, ...(newURL && { url: newURL }) });
  // Phones have no windows.
  void browser.windows?.update(windowId!, { focused: true });
}

function openPage(name: PageName, url: string): Promise<unknown> {
  const isInTab = name === 'options' || isMobile || !browser.windows;
  return isInTab
    ? browser.tabs.create({ url })
    : browser.windows.create({ type: 'popup', url, width: 800, height: 600 });
}

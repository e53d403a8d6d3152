import { isMobile } from '../../shared/platform.ts';

type PageName = 'options' | 'devtools' | 'stylesheet-editor';

/** Shows another page of the extension, and closes the one that asks for it. */
export async function openExtensionPage(name: PageName): Promise<void> {
  const url = browser.runtime.getURL(`/ui/${name}/index.html`);
  const tab = await getExtensionPageTab(url);
  // Nothing is left here to wait for it.
  if (tab) bringToFront(tab);
  else void openPage(name, url);
  window.close();
}

export async function getExtensionPageTab(url: string): Promise<browser.tabs.Tab | null> {
  const [tab] = await browser.tabs.query({ url });
  return tab ?? null;
}

function bringToFront({ id, windowId }: browser.tabs.Tab): void {
  void browser.tabs.update(id!, { active: true });
  // Phones have no windows.
  void browser.windows?.update(windowId!, { focused: true });
}

function openPage(name: PageName, url: string): Promise<unknown> {
  const isInTab = name === 'options' || isMobile || !browser.windows;
  return isInTab
    ? browser.tabs.create({ url })
    : browser.windows.create({ type: 'popup', url, width: 800, height: 600 });
}

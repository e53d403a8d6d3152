import { isMobile } from '../../shared/platform.ts';

type PageName = 'options' | 'devtools' | 'stylesheet-editor';

/** Shows another page of the extension, and closes the one that asks for it. */
export async function openExtensionPage(name: PageName): Promise<void> {
  const url = browser.runtime.getURL(`/ui/${name}/index.html`);
  const tab = await getExtensionPageTab(url);
  // Nothing is left here to wait for it.
  void (isInTab(name) ? showTab(url, tab) : showWindow(url, tab));
  window.close();
}

export async function getExtensionPageTab(url: string): Promise<browser.tabs.Tab | null> {
  const [tab] = await browser.tabs.query({ url });
  return tab ?? null;
}

function isInTab(name: PageName): boolean {
  return name === 'options' || isMobile || !browser.windows;
}

function showTab(url: string, tab: browser.tabs.Tab | null): Promise<unknown> {
  return tab ? browser.tabs.update(tab.id!, { active: true }) : browser.tabs.create({ url });
}

function showWindow(url: string, tab: browser.tabs.Tab | null): Promise<unknown> {
  return tab
    ? browser.windows.update(tab.windowId!, { focused: true })
    : browser.windows.create({ type: 'popup', url, width: 800, height: 600 });
}

import { MessageTypeBGtoCS, MessageTypeCStoBG, MessageTypeUItoBG } from '../shared/messages.ts';
import type {
  MessageBGtoCS,
  MessageCStoBG,
  MessageUItoBG,
  TabMessage,
} from '../shared/messages.ts';
import { canInjectScript, getURLHostOrProtocol } from '../shared/page-eligibility.ts';
import { getActiveTab, queryTabs } from './active-tab.ts';
import { createFileLoader } from './file-loader.ts';
import type { FileLoader } from './file-loader.ts';
import { DocumentState, FrameRegistry } from './frame-registry.ts';
import type { FrameAddress, FrameRecord } from './frame-registry.ts';
import { forgetTheme, getKeptTheme, keepTheme } from './kept-themes.ts';
import { makeFirefoxHappy, Messenger } from './messenger.ts';
import type { MessageSender } from './messenger.ts';
import { followSilentPages } from './silent-pages.ts';
import { injectThemingScripts } from './theming-scripts.ts';

type Tab = browser.tabs.Tab;
type ColorSchemeMessage = Extract<MessageCStoBG | MessageUItoBG, { data: { isDark: boolean } }>;
type ConnectMessage = Extract<MessageCStoBG, { data: { isDark: boolean }; scriptId: string }>;
type FetchMessage = Extract<MessageCStoBG, { type: typeof MessageTypeCStoBG.FETCH }>;

type GetTabMessage<Result> = (
  tabURL: string,
  frameURL: string,
  isTopFrame: boolean,
  topFrameHasDarkTheme?: boolean,
) => Result;

interface TabManagerCallbacks {
  getTabMessage: GetTabMessage<TabMessage>;
  /** Waits until everything is loaded that a message is made of. */
  getConnectionMessage: GetTabMessage<Promise<TabMessage>>;
  onColorSchemeChange: (isDark: boolean) => void;
}

const CONTENT_SCRIPT = '/inject/index.js';

/**
 * Keeps touch with the content scripts of all tabs and sends them their themes. A script connects
 * when its page opens or comes back; it is forgotten when the page goes or no longer answers.
 */
export class TabManager {
  static #callbacks: TabManagerCallbacks;
  static #registry = new FrameRegistry();
  /** Counts the broadcasts. */
  static #timestamp = 0;
  static #fileLoader: FileLoader | null = null;

  static init(callbacks: TabManagerCallbacks): void {
    TabManager.#callbacks = callbacks;
    browser.runtime.onMessage.addListener(TabManager.#messageListener);
    browser.tabs.onRemoved.addListener((tabId) => TabManager.#registry.removeTab(tabId));
    followSilentPages(TabManager.#registry, injectContentScript);
  }

  static async cleanState(): Promise<void> {
    const openTabs = new Set((await queryTabs()).map(({ id }) => id));
    for (const tabId of TabManager.#registry.getTabIds()) {
      if (!openTabs.has(tabId)) TabManager.#registry.removeTab(tabId);
    }
  }

  /** Sends all frames their themes anew, or only those of the site that the active tab shows. */
  static async sendMessage(onlyActiveSite = false): Promise<void> {
    const timestamp = ++TabManager.#timestamp;
    const site = onlyActiveSite ? getURLHostOrProtocol(await TabManager.getActiveTabURL()) : null;
    const frames = (await queryLoadedTabs())
      .filter((tab) => site === null || getURLHostOrProtocol(TabManager.getTabURL(tab)) === site)
      .flatMap((tab) => TabManager.#registry.getFrames(tab.id!).map((entry) => ({ tab, ...entry })))
      .filter(({ frame }) => frame.state <= DocumentState.PASSIVE);

    const update = ({ tab, frame, ...address }: (typeof frames)[number]) => {
      try {
        TabManager.#sendTheme(address, frame, TabManager.getTabURL(tab));
        frame.timestamp = timestamp;
      } catch (error) {
        logMissingTheme(error);
      }
    };
    const isInView = ({ tab, frameId }: (typeof frames)[number]) => tab.active && frameId === 0;
    frames.filter(isInView).forEach(update);
    // What the user is looking at must not wait for all the rest.
    setTimeout(() => frames.filter((entry) => !isInView(entry)).forEach(update));
  }

  /**
   * Brings the content script into tabs that were open before the extension started. Where the
   * browser has already done so, a second copy only makes the first one connect again.
   */
  static async updateContentScript(options: { runOnProtectedPages: boolean }): Promise<void> {
    for (const tab of await queryLoadedTabs()) {
      const isAllowed = options.runOnProtectedPages || canInjectScript(TabManager.getTabURL(tab));
      if (isAllowed && !TabManager.canAccessTab(tab)) void injectContentScript(tab.id!);
    }
  }

  static getTabURL(tab: Tab | null): string {
    return tab?.url || 'about:blank';
  }

  static async getActiveTabURL(): Promise<string> {
    return TabManager.getTabURL(await getActiveTab());
  }

  static canAccessTab(tab: Tab | null): boolean {
    return tab?.id !== undefined && TabManager.#registry.hasTab(tab.id);
  }

  static getTabDocumentId(tab: Tab | null): string | null {
    return TabManager.#getTopFrame(tab?.id)?.documentId ?? null;
  }

  static isTabDarkThemeDetected(tab: Tab | null): true | null {
    return TabManager.#getTopFrame(tab?.id)?.darkThemeDetected || null;
  }

  static #getTopFrame(tabId: number | undefined): FrameRecord | undefined {
    return tabId === undefined ? undefined : TabManager.#registry.getFrame({ tabId, frameId: 0 });
  }

  static readonly #messageListener = (
    message: MessageCStoBG | ColorSchemeMessage,
    sender: MessageSender,
    reply: (answer: unknown) => void,
  ): Promise<void> | undefined => {
    if (makeFirefoxHappy(message, sender, reply)) return undefined;
    switch (message.type) {
      case MessageTypeCStoBG.DOCUMENT_CONNECT:
        TabManager.#onColorSchemeMessage(message, sender);
        TabManager.#connect(message, sender).catch(logMissingTheme);
        break;
      case MessageTypeCStoBG.DOCUMENT_RESUME:
        TabManager.#onColorSchemeMessage(message, sender);
        TabManager.#resume(message, sender);
        break;
      case MessageTypeCStoBG.DOCUMENT_FREEZE:
        TabManager.#freeze(sender);
        break;
      case MessageTypeCStoBG.DOCUMENT_FORGET:
        TabManager.#registry.removeScript(message.scriptId);
        break;
      case MessageTypeCStoBG.KEEP_THEME:
        keepTheme(message.data, sender);
        break;
      case MessageTypeCStoBG.DARK_THEME_DETECTED:
        forgetTheme(sender);
        TabManager.#cleanUpDarkTab(sender);
        break;
      case MessageTypeCStoBG.LOAD_THEMING:
        return TabManager.#loadTheming(sender);
      case MessageTypeCStoBG.FETCH:
        return TabManager.#fetch(message, sender);
      case MessageTypeCStoBG.COLOR_SCHEME_CHANGE:
      case MessageTypeUItoBG.COLOR_SCHEME_CHANGE:
        TabManager.#onColorSchemeMessage(message, sender);
        break;
    }
    return undefined;
  };

  static #onColorSchemeMessage({ data }: ColorSchemeMessage, sender: MessageSender): void {
    // A frame inside a page takes over the colour scheme of the element that shows it.
    if (sender.frameId === 0) TabManager.#callbacks.onColorSchemeChange(data.isDark);
  }

  static async #connect(message: ConnectMessage, sender: MessageSender): Promise<void> {
    const address = getFrameAddress(sender);
    if (!address) return;
    const frame = TabManager.#register(address, message, sender);
    const isTopFrame = address.frameId === 0;
    const topFrame = TabManager.#getTopFrame(address.tabId);
    const tabURL = TabManager.getTabURL(sender.tab!);
    const answer = await TabManager.#callbacks.getConnectionMessage(
      tabURL,
      frame.url,
      isTopFrame,
      !isTopFrame && topFrame?.darkThemeDetected,
    );
    if (isTopFrame && answer.type === MessageTypeBGtoCS.ADD_DYNAMIC_THEME) {
      answer.data.keptTheme = getKeptTheme(sender);
    }
    void TabManager.#sendDocumentMessage(address, { ...answer, scriptId: frame.scriptId });
    if (isTopFrame) TabManager.#updateInnerFrames(address.tabId, tabURL);
  }

  /**
   * When Back brings a page back, its inner frames connect first, and the browser still names the
   * address of the page that the tab leaves.
   */
  static #updateInnerFrames(tabId: number, tabURL: string): void {
    for (const { frame, ...address } of TabManager.#registry.getFrames(tabId)) {
      if (address.frameId !== 0) TabManager.#sendTheme(address, frame, tabURL);
    }
  }

  /** A frozen page has missed the messages sent meanwhile. */
  static #resume(message: ConnectMessage, sender: MessageSender): void {
    const address = getFrameAddress(sender);
    const known = address && TabManager.#registry.getFrame(address);
    if (!known) return;
    const hasMissedTheme = known.timestamp < TabManager.#timestamp;
    const frame = TabManager.#register(address, message, sender);
    if (hasMissedTheme) TabManager.#sendTheme(address, frame, TabManager.getTabURL(sender.tab!));
  }

  static #register(
    address: FrameAddress,
    { scriptId }: ConnectMessage,
    { documentId, url = 'about:blank' }: MessageSender,
  ): FrameRecord {
    const frame: FrameRecord = {
      documentId: documentId ?? null,
      scriptId,
      url,
      state: DocumentState.ACTIVE,
      darkThemeDetected: false,
      timestamp: TabManager.#timestamp,
    };
    TabManager.#registry.setFrame(address, frame);
    return frame;
  }

  static #freeze(sender: MessageSender): void {
    const address = getFrameAddress(sender);
    const frame = address && TabManager.#registry.getFrame(address);
    if (frame) frame.state = DocumentState.FROZEN;
  }

  /** One frame has found that the page is dark by itself, and has removed its own theme. */
  static #cleanUpDarkTab({ tab }: MessageSender): void {
    if (tab?.id === undefined) return;
    for (const { frame, ...address } of TabManager.#registry.getFrames(tab.id)) {
      frame.darkThemeDetected = true;
      if (frame.documentId === null) continue;
      const message = { type: MessageTypeBGtoCS.CLEAN_UP, scriptId: frame.scriptId };
      void TabManager.#sendDocumentMessage(address, message);
    }
    void Messenger.reportChanges();
  }

  /** The answer tells the frame that the scripts are there. */
  static async #loadTheming(sender: MessageSender): Promise<void> {
    const address = getFrameAddress(sender);
    if (address) await injectThemingScripts(address);
  }

  /** As long as this runs, the browser tells the frame if our process ends. */
  static async #fetch({ id, data: request }: FetchMessage, sender: MessageSender): Promise<void> {
    const address = getFrameAddress(sender);
    if (!address) return;
    TabManager.#fileLoader ??= createFileLoader();
    // A page could make its content script name any origin; the browser knows the true one.
    const { data, error } = await TabManager.#fileLoader.get({
      ...request,
      origin: sender.origin ?? '',
      isPrivate: sender.tab?.incognito,
    });
    const answer = error ? { error: error.message } : { data };
    const type = MessageTypeBGtoCS.FETCH_RESPONSE;
    await TabManager.#sendDocumentMessage(address, { type, id, ...answer });
  }

  static #sendTheme(address: FrameAddress, frame: FrameRecord, tabURL: string): void {
    const isTopFrame = address.frameId === 0;
    const message = TabManager.#callbacks.getTabMessage(tabURL, frame.url, isTopFrame);
    const looksAnew = 'data' in message && message.data.detectDarkTheme;
    // Sites have switches of their own. A page that is still dark reports it again.
    if (isTopFrame && looksAnew) frame.darkThemeDetected = false;
    void TabManager.#sendDocumentMessage(address, { ...message, scriptId: frame.scriptId });
  }

  static async #sendDocumentMessage(
    { tabId, frameId }: FrameAddress,
    message: MessageBGtoCS,
  ): Promise<void> {
    try {
      await browser.tabs.sendMessage(tabId, message, { frameId });
    } catch (error) {
      // Scripts report failures of their own where they happen. Pages don't always say that they go.
      const isGone = String(error).includes('Receiving end does not exist');
      if (isGone && 'scriptId' in message) TabManager.#registry.removeScript(message.scriptId);
    }
  }
}

function getFrameAddress({ tab, frameId = 0 }: MessageSender): FrameAddress | null {
  return tab?.id === undefined ? null : { tabId: tab.id, frameId };
}

function logMissingTheme(error: unknown): void {
  console.error('A frame gets no theme', error);
}

/** The filter for discarded tabs is missing on Android. */
async function queryLoadedTabs(): Promise<Tab[]> {
  return (await queryTabs()).filter(({ discarded }) => !discarded);
}

async function injectContentScript(tabId: number): Promise<void> {
  try {
    await browser.tabs.executeScript(tabId, {
      file: CONTENT_SCRIPT,
      allFrames: true,
      matchAboutBlank: true,
      runAt: 'document_start',
    });
  } catch {
    // The browser keeps extensions off some pages, whatever their address.
  }
}

import { MessageTypeBGtoUI, MessageTypeCStoBG, MessageTypeUItoBG } from '../shared/messages.ts';
import type {
  DevFixesRequestData,
  LoadConfigOptions,
  MessageBGtoUI,
  MessageCStoBG,
  MessageUItoBG,
} from '../shared/messages.ts';
import type { SettingsChange, ThemeChange } from '../shared/settings.ts';
import type { DevToolsConfigType, DevToolsDataRecord, UIDataRecord } from '../shared/ui-data.ts';

/** What the extension's pages can ask of the background. */
export interface MessengerAdapter {
  collect: () => Promise<UIDataRecord>;
  collectDevToolsData: () => Promise<DevToolsDataRecord>;
  changeSettings: (change: SettingsChange) => Promise<void>;
  setTheme: (change: ThemeChange) => Promise<void>;
  toggleActiveTab: () => Promise<void>;
  markNewsAsRead: (ids: string[]) => Promise<void>;
  markNewsAsDisplayed: (ids: string[]) => Promise<void>;
  loadConfig: (options: LoadConfigOptions) => Promise<void>;
  /** Gives the failure, if any. */
  applyDevFixes: (type: DevToolsConfigType, text: string) => Error | null;
  resetDevFixes: (type: DevToolsConfigType) => void;
  hideHighlights: (ids: string[]) => Promise<void>;
}

/** Facts that Gecko gives beside those that its documentation names. */
export interface MessageSender extends browser.runtime.MessageSender {
  documentId?: string;
  envType?: string;
  origin?: string;
}

type Reply = (answer: unknown) => void;
type PortRequest = (port: browser.runtime.Port) => Promise<unknown>;

const pagePaths = [
  '/ui/popup/index.html',
  '/ui/devtools/index.html',
  '/ui/options/index.html',
  '/ui/stylesheet-editor/index.html',
];

/**
 * Serves the extension's pages. They ask over a port named like the request, which brings them a
 * failure too, and tell what has changed by single messages.
 */
export class Messenger {
  static #adapter: MessengerAdapter;
  static #changeListenerCount = 0;

  static init(adapter: MessengerAdapter): void {
    Messenger.#adapter = adapter;
    browser.runtime.onMessage.addListener(Messenger.#messageListener);
    browser.runtime.onConnect.addListener(Messenger.#firefoxPortListener);
  }

  /** Sends a new record to all open pages, if any of them wants to hear of changes. */
  static async reportChanges(): Promise<void> {
    if (Messenger.#changeListenerCount === 0) return;
    const data = await Messenger.#adapter.collect();
    const message: MessageBGtoUI = { type: MessageTypeBGtoUI.CHANGES, data };
    browser.runtime.sendMessage(message).catch(() => {
      // The last page has just been closed.
    });
  }

  /** Returns true when the reply follows later. */
  static readonly #messageListener = (
    message: MessageUItoBG,
    sender: MessageSender,
    reply: Reply,
  ): boolean => {
    if (makeFirefoxHappy(message, sender, reply) || !isOwnPage(sender)) return false;
    return Messenger.#onUIMessage(message, reply);
  };

  static #onUIMessage(message: MessageUItoBG, reply: Reply): boolean {
    const adapter = Messenger.#adapter;
    switch (message.type) {
      case MessageTypeUItoBG.GET_DATA:
        void adapter.collect().then((data) => reply({ data }));
        return true;
      case MessageTypeUItoBG.GET_DEVTOOLS_DATA:
        void adapter.collectDevToolsData().then((data) => reply({ data }));
        return true;
      case MessageTypeUItoBG.SUBSCRIBE_TO_CHANGES:
        Messenger.#changeListenerCount++;
        break;
      case MessageTypeUItoBG.UNSUBSCRIBE_FROM_CHANGES:
        Messenger.#changeListenerCount = Math.max(0, Messenger.#changeListenerCount - 1);
        break;
      case MessageTypeUItoBG.CHANGE_SETTINGS:
        void adapter.changeSettings(message.data);
        break;
      case MessageTypeUItoBG.SET_THEME:
        void adapter.setTheme(message.data);
        break;
      case MessageTypeUItoBG.TOGGLE_ACTIVE_TAB:
        void adapter.toggleActiveTab();
        break;
      case MessageTypeUItoBG.MARK_NEWS_AS_READ:
        void adapter.markNewsAsRead(message.data);
        break;
      case MessageTypeUItoBG.MARK_NEWS_AS_DISPLAYED:
        void adapter.markNewsAsDisplayed(message.data);
        break;
      case MessageTypeUItoBG.LOAD_CONFIG:
        void adapter.loadConfig(message.data);
        break;
      case MessageTypeUItoBG.APPLY_DEV_FIXES: {
        const { type, text } = message.data;
        reply({ error: adapter.applyDevFixes(type, text)?.message });
        break;
      }
      case MessageTypeUItoBG.RESET_DEV_FIXES:
        adapter.resetDevFixes(message.data.type);
        break;
      case MessageTypeUItoBG.HIDE_HIGHLIGHTS:
        void adapter.hideHighlights(message.data);
        break;
      case MessageTypeUItoBG.COLOR_SCHEME_CHANGE:
        // The registry of tabs listens to it, together with the same report of content scripts.
        break;
    }
    return false;
  }

  static readonly #firefoxPortListener = (port: browser.runtime.Port): void => {
    const request = Messenger.#portRequests[port.name];
    if (request && port.sender && isOwnPage(port.sender)) void answerOnPort(port, request);
  };

  static readonly #portRequests: Record<string, PortRequest> = {
    [MessageTypeUItoBG.GET_DATA]: () => Messenger.#adapter.collect(),
    [MessageTypeUItoBG.GET_DEVTOOLS_DATA]: () => Messenger.#adapter.collectDevToolsData(),
    [MessageTypeUItoBG.APPLY_DEV_FIXES]: async (port) => {
      const { type, text } = await receiveDevFixes(port);
      const failure = Messenger.#adapter.applyDevFixes(type, text);
      if (failure) throw failure;
      return null;
    },
  };
}

/**
 * Turns away a content script that runs in no tab, in a sidebar for instance: without an answer it
 * would wait for a theme that can't be sent to it.
 */
export function makeFirefoxHappy(
  message: MessageCStoBG | MessageUItoBG,
  sender: MessageSender,
  reply: Reply,
): boolean {
  const isUnsupported =
    message.type === MessageTypeCStoBG.DOCUMENT_CONNECT &&
    sender.envType === 'content_child' &&
    !sender.tab;
  if (isUnsupported) reply('unsupportedSender');
  return isUnsupported;
}

function isOwnPage({ url }: MessageSender): boolean {
  const [address] = url?.split('#') ?? [];
  return pagePaths.some((path) => browser.runtime.getURL(path) === address);
}

async function answerOnPort(port: browser.runtime.Port, request: PortRequest): Promise<void> {
  const answer = await request(port).then(
    (data) => ({ data }),
    (error: unknown) => ({ error: error instanceof Error ? error.message : String(error) }),
  );
  try {
    port.postMessage(answer);
  } catch {
    // The page has been closed meanwhile.
  }
}

function receiveDevFixes(port: browser.runtime.Port): Promise<DevFixesRequestData> {
  return new Promise((resolve) => {
    port.onMessage.addListener((message) => {
      const { data } = message as { data: DevFixesRequestData };
      resolve(data);
    });
  });
}

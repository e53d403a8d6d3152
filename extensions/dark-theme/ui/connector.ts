/*
 * Carries an extension page's requests to the background and brings changes back. Commands go out
 * as one-way messages whose failure is swallowed, while questions that need an answer open a port
 * each and settle a promise. Change messages reach the subscribers through a single runtime
 * listener. The first subscription attaches it and disconnecting removes it, and the background is
 * told each time.
 */
import {
  MessageTypeBGtoUI,
  MessageTypeUItoBG,
  type LoadConfigOptions,
  type MessageBGtoUI,
  type MessageUItoBG,
} from '../shared/messages.ts';
import type { SettingsChange, ThemeChange } from '../shared/settings.ts';
import type { DevToolsConfigType, DevToolsDataRecord, UIDataRecord } from '../shared/ui-data.ts';

type ChangeSubscriber = (data: UIDataRecord) => void;

/** A page's way to the background. */
export class Connector {
  readonly #changeSubscribers = new Set<ChangeSubscriber>();

  getData(): Promise<UIDataRecord> {
    return sendRequest(MessageTypeUItoBG.GET_DATA);
  }

  getDevToolsData(): Promise<DevToolsDataRecord> {
    return sendRequest(MessageTypeUItoBG.GET_DEVTOOLS_DATA);
  }

  /** Fails with what the background says is wrong with the text. */
  async applyDevFixes(type: DevToolsConfigType, text: string): Promise<void> {
    await sendRequest(MessageTypeUItoBG.APPLY_DEV_FIXES, { type, text });
  }

  subscribeToChanges(callback: ChangeSubscriber): void {
    // Has to be read before the callback is added, or no subscription would count as the first.
    const isFirst = this.#changeSubscribers.size === 0;
    this.#changeSubscribers.add(callback);
    if (!isFirst) return;
    // Listening starts before the background is told, so that no change sent in reply is missed.
    browser.runtime.onMessage.addListener(this.#onChangesReceived);
    send({ type: MessageTypeUItoBG.SUBSCRIBE_TO_CHANGES });
  }

  changeSettings(data: SettingsChange): void {
    send({ type: MessageTypeUItoBG.CHANGE_SETTINGS, data });
  }

  setTheme(data: ThemeChange): void {
    send({ type: MessageTypeUItoBG.SET_THEME, data });
  }

  toggleActiveTab(): void {
    send({ type: MessageTypeUItoBG.TOGGLE_ACTIVE_TAB, data: {} });
  }

  markNewsAsRead(data: string[]): void {
    send({ type: MessageTypeUItoBG.MARK_NEWS_AS_READ, data });
  }

  markNewsAsDisplayed(data: string[]): void {
    send({ type: MessageTypeUItoBG.MARK_NEWS_AS_DISPLAYED, data });
  }

  loadConfig(data: LoadConfigOptions): void {
    send({ type: MessageTypeUItoBG.LOAD_CONFIG, data });
  }

  resetDevFixes(type: DevToolsConfigType): void {
    send({ type: MessageTypeUItoBG.RESET_DEV_FIXES, data: { type } });
  }

  async hideHighlights(data: string[]): Promise<void> {
    // Nothing is awaited here: the promise resolves without knowing whether the message arrived.
    send({ type: MessageTypeUItoBG.HIDE_HIGHLIGHTS, data });
  }

  /** Gives the shortcut then in force, or null: the browser may refuse the new one. */
  async setShortcut(command: string, shortcut: string): Promise<string | null> {
    // Browsers without a keyboard have no commands.
    const commands = browser.commands as Partial<typeof browser.commands> | undefined;
    if (!commands?.update || !commands.getAll) return null;
    try {
      await commands.update({ name: command, shortcut });
    } catch {
      // What is in force says so.
    }
    const known = await commands.getAll();
    // A command that has no shortcut gives null, whether its text is empty or absent, and so does
    // an unknown command.
    return known.find(({ name }) => name === command)?.shortcut || null;
  }

  disconnect(): void {
    // Without subscribers there is no listener to remove, so a second call sends nothing.
    if (this.#changeSubscribers.size === 0) return;
    this.#changeSubscribers.clear();
    browser.runtime.onMessage.removeListener(this.#onChangesReceived);
    send({ type: MessageTypeUItoBG.UNSUBSCRIBE_FROM_CHANGES });
  }

  /**
   * An arrow function in a field keeps its "this" when the browser calls it, and adding and
   * removing the listener need the same function object.
   */
  readonly #onChangesReceived = (message: unknown, sender: browser.runtime.MessageSender): void => {
    const { type, data } = message as MessageBGtoUI;
    if (type !== MessageTypeBGtoUI.CHANGES || !isFromExtension(sender)) return;
    for (const callback of this.#changeSubscribers) callback(data);
  };
}

/** Content scripts can send the same messages, and websites may have taken them over. */
function isFromExtension({ url }: browser.runtime.MessageSender): boolean {
  // A sender without an address counts as foreign.
  return url?.startsWith(browser.runtime.getURL('/')) ?? false;
}

function send(message: MessageUItoBG): void {
  browser.runtime.sendMessage(message).catch(() => {
    // The background is not there; nothing waits for it.
  });
}

/** Asks for an answer over a port of its own. */
function sendRequest<Answer>(type: string, data?: object): Promise<Answer> {
  return new Promise((resolve, reject) => {
    const port = browser.runtime.connect({ name: type });
    // Covers a port that closes before an answer. Once the promise is settled, a further rejection
    // has no effect.
    port.onDisconnect.addListener(() => {
      reject(new Error('The extension did not answer.'));
    });
    port.onMessage.addListener((message) => {
      const answer = message as { data: Answer; error?: string };
      // The background's error is passed on as it came, a text and not an Error, unlike the
      // failure above.
      if (answer.error) reject(answer.error);
      else resolve(answer.data);
      port.disconnect();
    });
    // The port's name alone states a request that has no data.
    if (data) port.postMessage({ data });
  });
}

/*
 * Registers the listeners, loads the settings and data files, then starts the services. Two shared
 * promises hold callers back: #loading, the single load that wrapped requests from pages wait for,
 * and #starting, which commands wait for so that the services have been started too. The load
 * fills UserStorage, from which #startServices picks the optional services, so the two can't
 * change places.
 */
import { debounce } from '../shared/debounce.ts';
import { Automation } from './automation.ts';
import { runCommand } from './commands.ts';
import { ConfigManager } from './config-manager.ts';
import { ContextMenus } from './context-menus.ts';
import { collectData, collectDevToolsData } from './data-records.ts';
import { DevTools } from './dev-tools.ts';
import { Messenger } from './messenger.ts';
import type { MessengerAdapter } from './messenger.ts';
import { Newsmaker } from './newsmaker.ts';
import {
  changeSettings,
  onAppToggle,
  onSettingsChanged,
  onSwitch,
  setTheme,
  toggleActiveTab,
} from './settings-changes.ts';
import { TabManager } from './tab-manager.ts';
import { getTabMessage } from './theme-messages.ts';
import { registerThemingScripts } from './theming-scripts.ts';
import { UIHighlights } from './ui-highlights.ts';
import { UserStorage } from './user-storage.ts';
import { runWakeDetector } from './wake-detector.ts';

/** In milliseconds. A held key gives many commands; only the last of a burst counts. */
const COMMAND_DELAY = 75;

/**
 * The background's controller: it starts the services and hands to each what it needs of the
 * others. What comes from outside is let in once the settings and the data files are loaded.
 */
export class Extension {
  static #loading: Promise<void> | null = null;
  /**
   * Replaced by start() in the same turn in which the listeners are registered, so no command
   * meets this first value. #startAll catches its own failure, hence commands run even after a
   * failed start.
   */
  static #starting = Promise.resolve();

  static start(): Promise<void> {
    Extension.#init();
    Extension.#starting = Extension.#startAll();
    return Extension.#starting;
  }

  static async #startAll(): Promise<void> {
    try {
      await Promise.all([TabManager.cleanState(), Extension.#loadData()]);
      Extension.#startServices();
    } catch (error) {
      console.error('Some services could not start', error);
    }
  }

  /** Registers all listeners at once, as the browser doesn't keep events for later ones. */
  static #init(): void {
    Messenger.init(Extension.#getMessengerAdapter());
    TabManager.init({
      getTabMessage,
      getConnectionMessage: Extension.#afterLoad(getTabMessage),
      onColorSchemeChange: (isDark) => void Automation.onColorSchemeChange(isDark),
    });
    Automation.init({ loadData: Extension.#loadData, onSwitch });
    ContextMenus.init(Extension.#onCommand);
    // Android has no commands, hence the optional access. The arrow function passes on the command
    // alone: a browser that gives the tab as second argument would otherwise fill frameURL with
    // it.
    browser.commands?.onCommand.addListener((command) => Extension.#onCommand(command));
  }

  static #getMessengerAdapter(): MessengerAdapter {
    return {
      collect: Extension.#afterLoad(collectData),
      collectDevToolsData: Extension.#afterLoad(collectDevToolsData),
      changeSettings: Extension.#afterLoad((change) => changeSettings(change)),
      setTheme: Extension.#afterLoad(setTheme),
      toggleActiveTab: Extension.#afterLoad(toggleActiveTab),
      markNewsAsRead: (ids) => Newsmaker.markAsRead(ids),
      markNewsAsDisplayed: (ids) => Newsmaker.markAsDisplayed(ids),
      loadConfig: (options) => ConfigManager.load(options),
      // Not wrapped in #afterLoad: the messenger reads the failure from the returned value in the
      // same turn, and a promise there would look like success.
      applyDevFixes: (type, text) => DevTools.applyFixes(type, text),
      resetDevFixes: (type) => DevTools.resetFixes(type),
      hideHighlights: (ids) => UIHighlights.hideHighlights(ids),
    };
  }

  static #startServices(): void {
    const { settings } = UserStorage;
    if (settings.enableContextMenus) void ContextMenus.registerContextMenus();
    // Nobody waits for the network: until it answers, the data files of the package serve.
    if (settings.syncSitesFixes) void ConfigManager.load({ local: false });
    runWakeDetector(() => Automation.handleAutomationCheck());
    onAppToggle();
    void registerThemingScripts();
    void TabManager.updateContentScript({ runOnProtectedPages: settings.enableForProtectedPages });
    if (settings.fetchNews) Newsmaker.subscribe();
  }

  static readonly #loadData = (): Promise<void> => {
    Extension.#loading ??= Extension.#load();
    return Extension.#loading;
  };

  static async #load(): Promise<void> {
    // The callback for DevTools waits for the whole load, as a change may be reported before the
    // settings are there. Nothing in this list may itself wait for #loadData, or the load would
    // wait for itself.
    await Promise.all([
      DevTools.init(() => void Extension.#loadData().then(() => onSettingsChanged())),
      ConfigManager.load({ local: true }),
      UserStorage.loadSettings(),
    ]);
    Automation.updateAutoState();
  }

  static #afterLoad<Args extends unknown[], Result>(
    run: (...args: Args) => Result | Promise<Result>,
  ): (...args: Args) => Promise<Result> {
    return async (...args) => {
      await Extension.#loadData();
      return run(...args);
    };
  }

  /**
   * Key presses and menu clicks share this one delay. Commands at 0, 30 and 60 ms lead to a single
   * run at 135 ms, with the arguments of the last.
   */
  static readonly #onCommand = debounce(COMMAND_DELAY, (command: string, frameURL?: string) => {
    void Extension.#starting.then(() => runCommand(command, frameURL));
  });
}

import type { AutomationRecord, SettingsRecord } from '../shared/settings.ts';
import { AutomationMode } from '../shared/settings.ts';
import { isNightAtLocation, nextTimeChangeAtLocation } from '../shared/sun-times.ts';
import {
  isSystemDarkModeEnabled,
  runColorSchemeChangeDetector,
} from '../shared/system-color-scheme.ts';
import { isInTimeIntervalLocal, nextTimeInterval } from '../shared/time-windows.ts';
import { UserStorage } from './user-storage.ts';

/** What the automation has decided; empty while it leaves the decision to the user. */
export type AutoState = '' | 'turn-on' | 'turn-off' | 'scheme-dark' | 'scheme-light';

interface AutomationCallbacks {
  /** Completes once the settings can be read. */
  loadData: () => Promise<void>;
  /** Shows the state to the browser, to all frames and to all pages of the extension. */
  onSwitch: () => void;
}

const ALARM_NAME = 'auto-time-alarm';

/** Switches the extension, or its themes between dark and light, by time, sun or system. */
export class Automation {
  static #callbacks: AutomationCallbacks;
  static #autoState: AutoState = '';
  static #wasEnabledOnLastCheck: boolean | null = null;
  static #wasLastColorSchemeDark: boolean | null = null;
  static #hasFrameReported = false;

  static init(callbacks: AutomationCallbacks): void {
    Automation.#callbacks = callbacks;
    browser.alarms.onAlarm.addListener(({ name }) => {
      if (name !== ALARM_NAME) return;
      void callbacks.loadData().then(() => Automation.handleAutomationCheck());
    });
  }

  static isExtensionSwitchedOn(): boolean {
    if (Automation.#autoState === '') return UserStorage.settings.enabled;
    return Automation.#autoState !== 'turn-off';
  }

  /** The scheme that every theme takes on, whatever its own is. */
  static getForcedScheme(): 'dark' | 'light' | null {
    if (Automation.#autoState === 'scheme-dark') return 'dark';
    return Automation.#autoState === 'scheme-light' ? 'light' : null;
  }

  static updateAutoState(): void {
    const { settings } = UserStorage;
    if (settings.automation.mode === AutomationMode.SYSTEM) {
      runColorSchemeChangeDetector(Automation.#onOwnColorSchemeChange);
    }
    const isSystemDark = Automation.#wasLastColorSchemeDark ?? isSystemDarkModeEnabled();
    const now = new Date();
    const { isDark, nextCheck } = getDarkPeriod(settings, isSystemDark, now);
    Automation.#autoState = getAutoState(settings.automation, isDark);
    // At the very moment of a sunrise or sunset the next check is that moment again.
    if (nextCheck !== null && nextCheck >= now.getTime()) {
      void browser.alarms.create(ALARM_NAME, { when: nextCheck });
    }
  }

  static handleAutomationCheck(): void {
    Automation.updateAutoState();
    const wasEnabled = Automation.#wasEnabledOnLastCheck;
    const hasSwitched = wasEnabled !== Automation.isExtensionSwitchedOn();
    if (!hasSwitched && !Automation.getForcedScheme()) return;
    Automation.rememberSwitchState();
    Automation.#callbacks.onSwitch();
  }

  /** For those who have told everyone of the state themselves. */
  static rememberSwitchState(): void {
    Automation.#wasEnabledOnLastCheck = Automation.isExtensionSwitchedOn();
  }

  /** Takes what the top frames of tabs report. */
  static async onColorSchemeChange(isDark: boolean): Promise<void> {
    Automation.#hasFrameReported = true;
    await Automation.#followColorScheme(isDark);
  }

  /**
   * The scheme that the background page sees turns dark when the extension colours the browser's
   * window dark. Pages see that of the system, so their word goes before it.
   */
  static readonly #onOwnColorSchemeChange = (isDark: boolean): void => {
    if (!Automation.#hasFrameReported) void Automation.#followColorScheme(isDark);
  };

  static async #followColorScheme(isDark: boolean): Promise<void> {
    if (isDark === Automation.#wasLastColorSchemeDark) return;
    Automation.#wasLastColorSchemeDark = isDark;
    await Automation.#callbacks.loadData();
    if (UserStorage.settings.automation.mode === AutomationMode.SYSTEM) {
      Automation.handleAutomationCheck();
    }
  }
}

/** Whether it is time for a dark screen, and when that ends or begins, if a clock can tell. */
export function getDarkPeriod(
  settings: Pick<SettingsRecord, 'automation' | 'time' | 'location'>,
  isSystemDark: boolean,
  now: Date,
): { isDark: boolean; nextCheck: number | null } {
  const { activation, deactivation } = settings.time;
  const { latitude, longitude } = settings.location;
  switch (settings.automation.mode) {
    case AutomationMode.TIME:
      return {
        isDark: isInTimeIntervalLocal(activation, deactivation, now),
        nextCheck: nextTimeInterval(activation, deactivation, now),
      };
    case AutomationMode.SYSTEM:
      return { isDark: isSystemDark, nextCheck: null };
    case AutomationMode.LOCATION:
      if (latitude === null || longitude === null) return { isDark: false, nextCheck: null };
      return {
        isDark: isNightAtLocation(latitude, longitude, now),
        nextCheck: nextTimeChangeAtLocation(latitude, longitude, now),
      };
    case AutomationMode.NONE:
      return { isDark: false, nextCheck: null };
  }
}

export function getAutoState({ enabled, behavior }: AutomationRecord, isDark: boolean): AutoState {
  if (!enabled) return '';
  if (behavior === 'Scheme') return isDark ? 'scheme-dark' : 'scheme-light';
  return isDark ? 'turn-on' : 'turn-off';
}

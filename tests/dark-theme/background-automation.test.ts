/*
 * Checks that the background switches the extension by the time of day, the sun or the system's
 * colour scheme. A test sends settings, moves the background's clock or the system's scheme, and
 * polls until the page and the next alarm have followed. Only `Date` in the background is
 * replaced, while alarms keep to the real clock, so tests ring them by hand. The true `Date` comes
 * back after each test.
 */
import { afterEach, beforeEach, expect, test } from 'vitest';
import type { AutomationRecord } from '../../extensions/dark-theme/shared/settings.ts';
import { nextTimeChangeAtLocation } from '../../extensions/dark-theme/shared/sun-times.ts';
import { answer, evaluateInBackground, openPage, setSystemColorScheme } from '../harness/index.ts';
import { colorSchemePreference, evaluateInBrowserWindow } from '../harness/session.ts';
import { changeSettings, getData, startWithSettings } from './ask-background.ts';
import { engineOf } from './engine-of.ts';

const ALARM_NAME = 'auto-time-alarm';

const onOff = (mode: AutomationRecord['mode']): AutomationRecord => ({
  enabled: true,
  mode,
  behavior: 'OnOff',
});

/** A time of tomorrow, so that the real clock reaches no alarm. */
function tomorrowAt(hours: number): number {
  // Hours past 24 run on into later days: 9 is tomorrow at nine, 24 + 9 the same hour a day later,
  // and 36 noon of that later day, all in local time.
  return new Date().setHours(24 + hours, 0, 0, 0);
}

beforeEach(() => answer('site.example.com/', { body: '<p>Hello</p>' }));

type BackgroundWindow = Window & typeof globalThis & { TrueDate?: DateConstructor };

/**
 * Sets the clock that the background reads, until the end of the test. A stopped one has moved on by
 * a millisecond where the background looks at it a second time.
 */
function setClock(time: number, { isStopped = false } = {}): Promise<void> {
  return evaluateInBackground(
    'noctilumen',
    (start, stands) => {
      const background = browser.extension.getBackgroundPage() as BackgroundWindow;
      // The bare `Date` is not looked up on `background`, so the shift is counted from the real
      // time even when a test sets the clock twice.
      const shift = start - Date.now();
      const getTime = () => (stands ? start : Date.now() + shift);
      // Kept from the first call only. A second call in the same test would otherwise store the
      // replacement as the true one.
      background.TrueDate ??= background.Date;
      background.Date = class extends Date {
        constructor(...parts: [number]) {
          // Dates built from given parts stay as they are, and only `new Date()` reads the set
          // clock.
          super(...(parts.length > 0 ? parts : ([getTime()] as [number])));
        }
        /**
         * With a clock stopped at 1000, `new Date()` gives 1000 and `Date.now()` gives 1001.
         */
        static override now = () => getTime() + (stands ? 1 : 0);
      } as DateConstructor;
    },
    time,
    isStopped,
  );
}

afterEach(() =>
  evaluateInBackground('noctilumen', () => {
    const background = browser.extension.getBackgroundPage() as BackgroundWindow;
    // A test that set no clock has no `TrueDate`, and its `Date` stays in place.
    background.Date = background.TrueDate ?? background.Date;
  }),
);

async function getAlarm(): Promise<number | undefined> {
  const getAlarmOf = (name: string) => browser.alarms.get(name);
  return (await evaluateInBackground('noctilumen', getAlarmOf, ALARM_NAME))?.scheduledTime;
}

async function ringAlarm(): Promise<void> {
  // A new alarm replaces the one of the same name, so the background gets its own alarm, due at
  // once.
  const ring = (name: string) => browser.alarms.create(name, { when: Date.now() });
  await evaluateInBackground('noctilumen', ring, ALARM_NAME);
}

test('a daily window switches the extension at its boundary', async () => {
  await startWithSettings();
  const page = await openPage('site.example.com/');
  // The clock is set before the automation, because the change of settings makes the background
  // look at the time.
  await setClock(tomorrowAt(12));
  await changeSettings({ automation: onOff('time') });
  await expect.poll(() => engineOf(page)).toBeUndefined();
  // Noon lies outside the window, so the next boundary is its start at 18:00. Once that has rung,
  // the next is its end at 9:00 on the following day.
  await expect.poll(() => getAlarm()).toBe(tomorrowAt(18));

  await setClock(tomorrowAt(18));
  await ringAlarm();
  await expect.poll(() => engineOf(page)).toBe('filter');
  await expect.poll(() => getAlarm()).toBe(tomorrowAt(24 + 9));
});

test('the sun switches the extension where the user is', async () => {
  await startWithSettings();
  const page = await openPage('site.example.com/');
  await expect.poll(() => engineOf(page)).toBe('filter');
  // Starting from the day after tomorrow keeps the moment in the future in every time zone.
  const noon = new Date(tomorrowAt(36)).setUTCHours(12, 0, 0, 0);
  // Without an alarm the hour is 0, which no check accepts, so the poll goes on.
  const getHour = async () => new Date((await getAlarm()) ?? 0).getUTCHours();
  await setClock(noon);
  await changeSettings({
    automation: onOff('location'),
    location: { latitude: 0, longitude: 0 },
  });
  await expect.poll(() => engineOf(page)).toBeUndefined();
  // At this place the sun sets within minutes of 18:00 UTC all year, so the hour may be 17 or 18.
  // Sunrise, near 6:00, varies likewise below.
  await expect.poll(getHour).toBeOneOf([17, 18]);

  // This is 20:00 UTC, after sunset.
  await setClock(noon + 8 * 3_600_000);
  await ringAlarm();
  await expect.poll(() => engineOf(page)).toBe('filter');
  await expect.poll(getHour).toBeOneOf([5, 6]);
});

test('a look at the very moment of sunrise is followed by another', async () => {
  const midnight = new Date(tomorrowAt(36)).setUTCHours(0, 0, 0, 0);
  // Counted from midnight, the next change is the sunrise.
  const sunrise = nextTimeChangeAtLocation(0, 0, new Date(midnight));
  await startWithSettings();
  await setClock(sunrise, { isStopped: true });
  await changeSettings({ automation: onOff('location'), location: { latitude: 0, longitude: 0 } });
  // The alarm is expected at the sunrise itself, not at the sunset after it, so the background
  // looks again at once when that moment comes.
  await expect.poll(() => getAlarm()).toBe(sunrise);
});

test('the system switches the extension and the colours of the window', async () => {
  await startWithSettings({ changeBrowserTheme: true });
  const page = await openPage('site.example.com/');
  await changeSettings({ automation: onOff('system') });
  await expect.poll(() => engineOf(page)).toBeUndefined();
  // Without a frame colour in the current theme this gives a falsy value, which the last check
  // waits for.
  const getFrameColor = () =>
    evaluateInBackground(
      'noctilumen',
      async () => (await browser.theme.getCurrent()).colors?.frame,
    );

  await setSystemColorScheme('dark');
  await expect.poll(() => engineOf(page)).toBe('filter');
  await expect.poll(getFrameColor).toBeTruthy();
  await setSystemColorScheme('light');
  await expect.poll(() => engineOf(page)).toBeUndefined();
  await expect.poll(getFrameColor).toBeFalsy();
});

test('a window that the extension has darkened does not pass for a dark system', async () => {
  // The background page then sees the window's scheme, and pages that of the system.
  await setSystemColorScheme('light');
  await evaluateInBrowserWindow(`Services.prefs.setIntPref('${colorSchemePreference}', 2)`);
  const page = await openPage('site.example.com/');
  await startWithSettings({ changeBrowserTheme: true, automation: onOff('system') });
  await expect.poll(() => engineOf(page)).toBeUndefined();
  // With the automation off, the extension is simply enabled and darkens the window.
  await changeSettings({ automation: { ...onOff('system'), enabled: false } });
  const isBackgroundDark = () =>
    evaluateInBackground('noctilumen', () => {
      const background = browser.extension.getBackgroundPage() as Window;
      return background.matchMedia('(prefers-color-scheme: dark)').matches;
    });
  // Makes sure that the background does see a dark window. Otherwise the last step would prove
  // nothing.
  await expect.poll(isBackgroundDark).toBe(true);
  // The system is still light, so the extension has to switch off despite the dark window.
  await changeSettings({ automation: onOff('system') });
  await expect.poll(() => engineOf(page)).toBeUndefined();
});

test('the system switches between dark and light themes', async () => {
  // With this behaviour the extension stays on and changes its theme, so the test looks at the
  // filter's text and not at whether there is an engine.
  const automation = { ...onOff('system'), behavior: 'Scheme' } as const;
  await startWithSettings({ automation });
  const page = await openPage('site.example.com/');
  const getFilter = () =>
    page.evaluate(() => document.querySelector('#noctilumen-style')?.textContent);
  await setSystemColorScheme('dark');
  await expect.poll(getFilter).toContain('invert(100%)');
  await setSystemColorScheme('light');
  await expect.poll(getFilter).not.toContain('invert(100%)');
  // One look is enough here, as the polls above have waited for the switch.
  expect(await getData()).toMatchObject({
    forcedScheme: 'light',
    settings: { theme: { mode: 1 } },
  });
});

import { expect, test } from 'vitest';
import { DEFAULT_THEME } from '../../extensions/dark-theme/shared/settings.ts';
import { evaluateInBackground } from '../harness/index.ts';
import { changeSettings, setTheme, startWithSettings } from './ask-background.ts';

const getWindowColors = () =>
  evaluateInBackground('noctilumen', async () => (await browser.theme.getCurrent()).colors);

test("the browser's window takes the theme's colours and gives them back", async () => {
  const initial = await getWindowColors();
  await startWithSettings({ changeBrowserTheme: true });
  await expect.poll(getWindowColors).toMatchObject({
    ntp_background: DEFAULT_THEME.darkSchemeBackgroundColor,
    ntp_text: DEFAULT_THEME.darkSchemeTextColor,
  });
  await setTheme({ darkSchemeBackgroundColor: '#000000' });
  await expect.poll(getWindowColors).toMatchObject({ ntp_background: '#000000' });
  await changeSettings({ theme: { ...DEFAULT_THEME, darkSchemeBackgroundColor: '#202020' } });
  await expect.poll(getWindowColors).toMatchObject({ ntp_background: '#202020' });
  await changeSettings({ changeBrowserTheme: false });
  await expect.poll(getWindowColors).toEqual(initial);
});

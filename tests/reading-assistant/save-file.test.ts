import { expect, test } from 'vitest';
import { answer, loadModule, openPage } from '../harness/index.ts';

declare const module: typeof import('../../extensions/reading-assistant/core/save-file.ts');

test.each([
  { device: 'Android', managerSaves: true, savedBy: 'link' },
  { device: 'iPhone', managerSaves: true, savedBy: 'manager' },
  { device: 'iPhone', managerSaves: false, savedBy: 'link' },
])('on $device a $savedBy saves the file', async ({ device, managerSaves, savedBy }) => {
  answer('files.example/', { body: '<!doctype html><p>Text' });
  const page = await openPage('files.example');
  await loadModule(page, 'extensions/reading-assistant/core/save-file.ts');
  const saved = await page.evaluate(
    (userAgent, managerWorks) =>
      new Promise((resolve) => {
        const report = async (by: string, name: string, url: string) => {
          const blob = await (await fetch(url)).blob();
          resolve({ by, name, type: blob.type, text: await blob.text() });
        };
        Object.defineProperty(navigator, 'userAgent', { value: userAgent });
        window.GM_download = ({ url, name, onload, onerror }) => {
          if (managerWorks) void report('manager', name, url).then(onload);
          else onerror?.();
        };
        document.addEventListener('click', (event) => {
          event.preventDefault();
          const link = event.target as HTMLAnchorElement;
          void report('link', link.download, link.href);
        });
        void module.saveFile('{"a":"译"}', 'backup.json', 'application/json');
      }),
    device,
    managerSaves,
  );
  expect(saved).toEqual({
    by: savedBy,
    name: 'backup.json',
    type: 'application/json;charset=utf-8',
    text: '{"a":"译"}',
  });
});

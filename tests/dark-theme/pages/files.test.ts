import { mkdtemp, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { ElementHandle } from 'puppeteer-core';
import { expect, test } from 'vitest';
import { openModulePage } from './module-page.ts';

declare const module: typeof import('../../../extensions/dark-theme/ui/services/open-file.ts') &
  typeof import('../../../extensions/dark-theme/ui/services/save-file.ts');

test('a text is saved as a file', async () => {
  const page = await openModulePage('services/save-file.ts');
  const saved = await page.evaluate(async () => {
    const links: HTMLAnchorElement[] = [];
    HTMLAnchorElement.prototype.click = function () {
      links.push(this);
    };
    module.saveFile('theme.css', 'a { color: "ж" }');
    const { download, href } = links[0]!;
    return { download, text: await (await fetch(href)).text() };
  });
  expect(saved).toEqual({ download: 'theme.css', text: 'a { color: "ж" }' });
});

test('a chosen file is read', async () => {
  const page = await openModulePage('services/open-file.ts');
  const folder = await mkdtemp(join(tmpdir(), 'chosen-'));
  const file = join(folder, 'settings.json');
  await writeFile(file, '{"ж":1}');
  await page.evaluate(() => {
    // Without a display, the chooser is cancelled at once.
    HTMLInputElement.prototype.click = () => {};
    module.openFile({ extensions: ['json', 'txt'] }, (text) => {
      document.title = text ?? 'unreadable';
    });
  });
  const input = (await page.$('input[type=file]')) as ElementHandle<HTMLInputElement>;
  expect(await input.evaluate(({ accept }) => accept)).toBe('.json,.txt');
  await input.uploadFile(file);
  await expect.poll(() => page.title()).toBe('{"ж":1}');
  expect(await page.$('input')).toBeNull();
  await rm(folder, { recursive: true });
});

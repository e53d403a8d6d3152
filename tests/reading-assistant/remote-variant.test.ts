import { readFile } from 'node:fs/promises';
import { join } from 'node:path';
import { expect, inject, test } from 'vitest';
import { answer, openPage } from '../harness/index.ts';
import { addValueStore } from './value-store.ts';

test('starts once under a userscript manager, after the file that it requires', async () => {
  answer('mirror.example/', { body: '<!doctype html><p>Text' });
  const page = await openPage('mirror.example');
  await addValueStore(page);
  const read = (file: string) =>
    readFile(join(inject('buildFolder'), 'reading-assistant', file), 'utf8');
  const script = await read('remote/yarrowen.user.js');
  expect(script).toMatch(/^\/\/ ==UserScript==\n[^]*@require +https:\S+\/translators\.js\n/);
  const logged: string[] = [];
  page.on('console', (message) => logged.push(message.text()));
  const closure = `(() => { const GM_info = { script: { version: '1' } };
    const GM_registerMenuCommand = () => 1;
    ${await read('translators.js')}\n${script} })()`;
  await page.evaluate(closure);
  const started = await page.evaluate(() => [
    window.yarrowen_running,
    window.monthMap?.Dec,
    GM_getValue('ao3_migration_version'),
  ]);
  expect(started).toEqual([true, '12', 5]);

  await page.evaluate(closure);
  await expect.poll(() => logged.at(-1)).toContain('检测到脚本重复执行，已拦截');
});

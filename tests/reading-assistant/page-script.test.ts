import { expect, test } from 'vitest';
import type { LogEntry } from '../../extensions/reading-assistant/core/log-entry.ts';
import { answer, evaluateInBackground, openPage } from '../harness/index.ts';

const page = '<!doctype html><title>Page</title><p>Text</p>';

const readStoredLog = async (): Promise<LogEntry[]> => {
  const { ao3_log_history: log } = await evaluateInBackground('yarrowen', () =>
    browser.storage.local.get('ao3_log_history'),
  );
  return log ?? [];
};

test('puts nothing but two names on the window', async () => {
  answer('archiveofourown.org/names', { body: page });
  answer('example.com/names', { body: page });
  const [onSite, elsewhere] = await Promise.all(
    ['archiveofourown.org/names', 'example.com/names'].map(async (address) => {
      const opened = await openPage(address);
      return opened.evaluate(() => Object.getOwnPropertyNames(window));
    }),
  );
  const added = onSite?.filter((name) => !elsewhere?.includes(name));
  expect(added?.sort()).toEqual(['monthMap', 'yarrowen_running']);
});

test('starts once in a page, never in a frame, and logs the errors of the site', async () => {
  answer('archiveofourown.org/framed', { body: page });
  answer('archiveofourown.org/broken', {
    body: `${page}<iframe src="/framed"></iframe><script>
      addEventListener('load', () => { Promise.reject(new Error('refused')); undefinedName; });
    </script>`,
  });
  const opened = await openPage('archiveofourown.org/broken');
  expect(await opened.evaluate(() => 'yarrowen_running' in window.frames[0]!)).toBe(false);
  await expect.poll(readStoredLog, { timeout: 5000 }).toEqual(
    expect.arrayContaining([
      expect.objectContaining({
        message: '未捕获的全局异常',
        data: expect.objectContaining({ message: expect.stringContaining('undefinedName') }),
      }),
      expect.objectContaining({ message: '未处理的 Promise 拒绝' }),
    ]),
  );
  const starts = (await readStoredLog()).filter(({ message }) => message.includes('初始化开始'));
  expect(starts.map(({ message }) => message)).toContain('插件初始化开始，版本：v1.9.0-2026-05-25');
});

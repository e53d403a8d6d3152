import { beforeEach, expect, test, vi } from 'vitest';
import { safeRequest } from './logged-request.ts';
import { Logger } from './logger.ts';
import { stubValueStore } from './stub-value-store.ts';
import type { GmRequestDetails } from './userscript-interface.ts';

const response = {
  status: 200,
  statusText: 'OK',
  responseText: 'a translation',
  responseHeaders: 'Content-Type: text/plain\r\nX-Time: 12:30\r\n',
  finalUrl: 'https://api.example/',
  response: 'a translation',
  readyState: 4,
};
let sent: GmRequestDetails;

beforeEach(() => {
  stubValueStore();
  vi.stubGlobal('document', new EventTarget());
  vi.spyOn(console, 'log').mockImplementation(() => {});
  vi.stubGlobal('GM_xmlhttpRequest', (details: GmRequestDetails) => (sent = details));
  Logger.history = [];
});

test('logs a request and its answer under one trace id, without what they carry', () => {
  const onload = vi.fn();
  const headers = { Authorization: 'Bearer sk-1' };
  const url = 'https://api.openai.com/?key=sk-2';
  safeRequest({ method: 'POST', url, headers, data: 'a text', onload }, 'TRACE');
  sent.onload?.(response);

  expect(onload).toHaveBeenCalledWith(response);
  expect(Logger.history).toMatchObject([
    {
      traceId: 'TRACE',
      message: '[REQ] POST https://api.openai.com/?key=[MASKED]',
      data: { requestHeaders: { Authorization: '[MASKED]' }, requestBody: '[PAYLOAD_MASKED]' },
    },
    {
      traceId: 'TRACE',
      message: expect.stringMatching(/^\[RES\] 200 OK \(\d+ms\)$/),
      data: { responseHeaders: { 'content-type': 'text/plain', 'x-time': '12:30' } },
    },
  ]);
  expect(JSON.stringify(Logger.history)).not.toMatch(/sk-|a text|a translation/);
});

test('a time-out reaches a caller that only listens for errors', () => {
  const onerror = vi.fn();
  safeRequest({ url: 'https://api.example/', onerror });
  expect(sent.ontimeout).toBeUndefined();
  sent.onerror?.({ ...response, status: 0, statusText: 'timeout' });
  expect(onerror).toHaveBeenCalledOnce();
});

import { expect, test } from 'vitest';
import { maskKeys, sanitizeLogData } from './log-sanitizer.ts';

const long = 'x'.repeat(200);
const cycle: Record<string, unknown> = {};
cycle.self = cycle;

test.each([
  { data: 0, logged: 0 },
  { data: long, logged: `${'x'.repeat(150)}... [TRUNCATED]` },
  {
    data: 'Refused\n\n原始错误信息：\nCannot translate "The tide"',
    logged: 'Refused\n\n原始错误信息：\n[MASKED]',
  },
  { data: { note: long }, logged: { note: `${'x'.repeat(150)}[TRUNCATED]` } },
  {
    data: { headers: { 'Content-Type': 'a', 'X-goog-api-key': 'k' } },
    logged: { headers: { 'Content-Type': 'a', 'X-goog-api-key': '[MASKED]' } },
  },
  { data: { apiKeys: ['first', 'second'] }, logged: { apiKeys: '[MASKED]' } },
  { data: { 'set-cookie': 'id=1' }, logged: { 'set-cookie': '[MASKED]' } },
  { data: { paragraphs: 3 }, logged: { paragraphs: '[TEXT_CONTENT_MASKED]' } },
  {
    data: { finalUrl: 'https://api.openai.com/v1?model=m&key=secret#top' },
    logged: { finalUrl: 'https://api.openai.com/v1?model=m&key=[MASKED]#top' },
  },
  { data: { url: 'https://my.own/v1' }, logged: { url: 'Custom URL [MASKED]' } },
  { data: { url: 'https://my.own/microsoft.com' }, logged: { url: 'Custom URL [MASKED]' } },
  {
    data: { url: `https://edge.microsoft.com/auth?token=t&q=${long}` },
    logged: { url: `https://edge.microsoft.com/auth?token=[MASKED]&q=${long}` },
  },
  { data: cycle, logged: '[Data Sanitization Failed]' },
  {
    data: { 1: { 2: { 3: { 4: { 5: { kept: 1, 6: {} } } } } } },
    logged: { 1: { 2: { 3: { 4: { 5: { kept: 1, 6: '[MASKED]' } } } } } },
  },
])('case %#', ({ data, logged }) => {
  expect(sanitizeLogData(data)).toEqual(logged);
});

test.each([
  {
    address: 'https://me:pass@api.openai.com/?access_token=a&n=1',
    shown: 'https://[MASKED]@api.openai.com/?access_token=[MASKED]&n=1',
  },
  {
    address: ' https://me:pass@api.openai.com/?key=a b ',
    shown: ' https://[MASKED]@api.openai.com/?key=[MASKED]',
  },
  { address: 'https://me:pass@my.own:8080/sk-1/v1', shown: 'https://my.own:8080/[MASKED]' },
  { address: 'https://my own/sk-1/v1', shown: '[MASKED]' },
  { address: 'see https://my.own/', shown: 'see https://my.own/' },
])('the address "$address" shows no credentials', ({ address, shown }) => {
  expect(maskKeys(address)).toBe(shown);
});

test('a service that repeats its address brings no key into the log', () => {
  maskKeys('https://my.own/v1');
  maskKeys('https://my.own/v1/sk-1/chat?id=sk-2');
  const page = '<pre>Cannot POST /v1/sk-1/chat</pre>';
  const logged = { page: '<pre>Cannot POST [MASKED]</pre>', location: '[MASKED][MASKED]' };
  expect(sanitizeLogData({ page, location: '/v1/sk-1/chat?id=sk-2' })).toEqual(logged);
});

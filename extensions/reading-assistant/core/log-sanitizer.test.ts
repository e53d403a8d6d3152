import { expect, test } from 'vitest';
import { maskAddress, sanitizeLogData } from './log-sanitizer.ts';

const long = 'x'.repeat(200);
const cycle: Record<string, unknown> = {};
cycle.self = cycle;

test.each([
  { data: 0, logged: 0 },
  { data: long, logged: `${'x'.repeat(150)}... [TRUNCATED]` },
  { data: { note: long }, logged: { note: `${'x'.repeat(150)}[TRUNCATED]` } },
  {
    data: { headers: { 'Content-Type': 'a', 'X-goog-api-key': 'k' } },
    logged: { headers: { 'Content-Type': 'a', 'X-goog-api-key': '[MASKED]' } },
  },
  { data: { apiKeys: ['first', 'second'] }, logged: { apiKeys: '[MASKED]' } },
  { data: { paragraphs: 3 }, logged: { paragraphs: '[TEXT_CONTENT_MASKED]' } },
  {
    data: { finalUrl: 'https://api.example/v1?model=m&key=secret#top' },
    logged: { finalUrl: 'https://api.example/v1?model=m&key=[MASKED]#top' },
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

test('an address shows no credentials of any form', () => {
  expect(maskAddress('https://me:pass@api.example/?access_token=a&n=1')).toBe(
    'https://[MASKED]@api.example/?access_token=[MASKED]&n=1',
  );
  expect(maskAddress(' https://me:pass@api.example/?key=a b ')).toBe(
    ' https://[MASKED]@api.example/?key=[MASKED]',
  );
  expect(maskAddress('see https://api.example/?key=a')).toBe('see https://api.example/?key=a');
});

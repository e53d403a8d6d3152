/*
 * Checks the addresses and headers of model list requests for built-in services and for compatible
 * ones, without sending anything.
 */
import { expect, test } from 'vitest';
import { describeBuiltInRequest, describeCompatibleRequest } from './model-list-request.ts';

// The key 'a&b' shows where it is encoded: as a%26b in Google's query string, but unchanged in
// headers.
test.each([
  {
    service: 'anthropic',
    url: 'https://api.anthropic.com/v1/models',
    headers: { 'x-api-key': 'a&b', 'anthropic-version': '2023-06-01' },
  },
  {
    service: 'google_ai',
    url: 'https://generativelanguage.googleapis.com/v1beta/models?key=a%26b',
    headers: undefined,
  },
  {
    service: 'zhipu_ai',
    url: 'https://open.bigmodel.cn/api/paas/v4/models',
    headers: { Authorization: 'Bearer a&b' },
  },
])('asks $service for its models', ({ service, url, headers }) => {
  expect(describeBuiltInRequest(service, 'a&b')).toEqual({ url, headers });
});

// All six endings lead to /v1/models, and the empty key leaves the headers empty.
test.each(['/chat', '/chat/', '/chat/completions', '/chat/completions/', '', '/'])(
  'a service’s own address may end in "%s"',
  (end) => {
    const request = describeCompatibleRequest(`https://models.example/v1${end}`, '');
    expect(request).toEqual({ url: 'https://models.example/v1/models', headers: {} });
  },
);

/*
 * Checks which requests go out with `anonymous` set, using a stub that records them. The same page
 * differs by method, and an address that cannot be parsed goes without cookies too.
 */
import { expect, test } from 'vitest';
import { sendRequest } from './service-request.ts';
import { stubRequests } from './stub-request.ts';

const issuePage = 'https://github.com/owner/repo/issues/new';

test.each([
  { url: 'https://fanyi.baidu.com/langdetect', method: 'POST', anonymous: true },
  { url: issuePage, method: 'POST', anonymous: true },
  { url: issuePage, method: 'GET', anonymous: false },
  { url: 'no address', method: 'GET', anonymous: true },
])('$method to $url goes without cookies: $anonymous', async ({ url, method, anonymous }) => {
  const requests = stubRequests(() => ({}));
  await sendRequest({ url, method });
  expect(requests).toMatchObject([{ url, anonymous }]);
});

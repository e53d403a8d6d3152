// Set up for each browser test file: closes and forgets what a test opened, then what its file did.
import { afterAll, afterEach, beforeEach } from 'vitest';
import { cleanUpTo, countCleanups, renewSession, server } from './session.ts';

let cleanupsOfFile = 0;

beforeEach(() => {
  cleanupsOfFile = countCleanups();
});

afterEach(async () => {
  await cleanUpTo(cleanupsOfFile);
  server.forgetRequests();
});

afterAll(async () => {
  await cleanUpTo(0);
  await renewSession();
});

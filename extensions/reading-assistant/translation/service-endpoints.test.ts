/*
 * Checks that the host of every service address is listed in `REQUEST_HOSTS`, so that an address
 * on a new host cannot be added without it.
 */
import { expect, test } from 'vitest';
import { REQUEST_HOSTS } from '../core/request-hosts.ts';
import {
  DETECTION_ADDRESSES,
  GOOGLE_KEY_SCRIPT_ADDRESS,
  MICROSOFT_TOKEN_ADDRESS,
  TRANSLATION_ADDRESSES,
} from './service-endpoints.ts';

test.each([
  ...Object.values(TRANSLATION_ADDRESSES),
  ...Object.values(DETECTION_ADDRESSES),
  GOOGLE_KEY_SCRIPT_ADDRESS,
  MICROSOFT_TOKEN_ADDRESS,
])('requests may reach %s', (address) => {
  expect(REQUEST_HOSTS).toContain(new URL(address).hostname);
});

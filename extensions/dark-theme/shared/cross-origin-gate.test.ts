/*
 * Checks which addresses count as public by their text, and how many foreign hosts a page may ask
 * for. The gate keeps its hosts in sets at module level, so the module is loaded anew before each
 * test. Within a test the order of calls matters, as earlier hosts use up the allowance.
 */
import { beforeEach, describe, expect, test, vi } from 'vitest';

let isPublicAddress: (url: URL) => boolean;
let shouldIgnoreCors: (url: URL) => boolean;

beforeEach(async () => {
  vi.resetModules();
  ({ isPublicAddress, shouldIgnoreCors } = await import('./cross-origin-gate.ts'));
});

test.each([
  ['https://cdn.example.com/a.css', true],
  ['https://cdn.example.com:443/a.css', true],
  ['https://local.example.com/', true],
  ['http://cdn.example.com/a.css', false],
  ['https://cdn.example.com:8443/a.css', false],
  ['https://127.0.0.1/', false],
  ['https://0x7f.1/', false],
  ['https://2130706433/', false],
  ['https://[::1]/', false],
  ['https://localhost/', false],
  ['https://me.lvh.me/', false],
  ['https://printer/', false],
  ['https://printer.local/', false],
  ['https://printer.local./', false],
  ['https://PRINTER.LAN/', false],
  ['ftp://example.com/', false],
])('%s is public: %s', (address, isPublic) => {
  expect(isPublicAddress(new URL(address))).toBe(isPublic);
});

describe('a page that asks for many foreign hosts', () => {
  const isRefused = (host: string) => shouldIgnoreCors(new URL(`https://${host}/`));
  const hosts = Array.from({ length: 20 }, (_, index) => `host${index}.example.com`);

  test('gets the first fifteen, also later on', () => {
    // The sixteenth host fills the set to its limit of 16 and is refused itself, which leaves
    // fifteen.
    expect(hosts.filter((host) => !isRefused(host))).toEqual(hosts.slice(0, 15));
    // Hosts that passed once are looked up before the limit is tested, so a full set doesn't shut
    // them out.
    expect(hosts.filter((host) => !isRefused(host))).toEqual(hosts.slice(0, 15));
  });

  test('has refused hosts counted too', () => {
    // This host takes one of the sixteen places although it is refused, so only 14 others get
    // through.
    expect(isRefused('printer.local')).toBe(true);
    expect(hosts.filter((host) => !isRefused(host))).toHaveLength(14);
  });
});

import { expect, test } from 'vitest';
import manifest from './manifest.json' with { type: 'json' };
import { createUserscriptHeader } from './userscript-header.ts';

test('requests reach the same hosts in the extension and under a userscript manager', () => {
  const header = createUserscriptHeader({ path: 'page-script.js' });
  const connected = Array.from(header.matchAll(/@connect +(\S+)/g), ([, host]) => `*://${host}/*`);
  const [contentScript] = manifest.content_scripts;
  // Leaves out plain API permissions, which have no "://", and the pages the content script runs
  // on.
  const permitted = manifest.permissions.filter(
    (permission) => permission.includes('://') && !contentScript?.matches.includes(permission),
  );
  expect(connected.sort()).toEqual(permitted.sort());
});

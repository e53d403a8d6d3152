import { readFile } from 'node:fs/promises';
import { resolve } from 'node:path';
import { defineConfig, type Plugin } from 'vitest/config';
import { bundleToText } from './tools/bundles.mjs';

/** Gives unit tests the texts that the build puts in place of style sheets and bundled scripts. */
const textImports: Plugin = {
  name: 'text-imports',
  enforce: 'pre',
  resolveId(source, importer = '') {
    if (!source.startsWith('bundled:') && !source.endsWith('.css')) return undefined;
    return `\0${resolve(importer, '..', source.replace('bundled:', ''))}.text`;
  },
  async load(id) {
    if (!id.startsWith('\0') || !id.endsWith('.text')) return undefined;
    const file = id.slice(1, -'.text'.length);
    const text = file.endsWith('.css')
      ? await readFile(file, 'utf8')
      : (await bundleToText(file)).text;
    return `export default ${JSON.stringify(text)}`;
  },
};

/**
 * When a page goes while the driver hands one of its elements over, a promise of the driver's fails
 * before the driver waits for it. Whoever has asked for the element hears of the failure in any case.
 */
const goneElement = /script\.callFunction\): no such (?:node|handle|frame)/;

export default defineConfig({
  test: {
    onUnhandledError: ({ message }) => !goneElement.test(message),
    projects: [
      {
        plugins: [textImports],
        test: {
          name: 'unit',
          include: ['extensions/**/*.test.ts', 'tools/**/*.test.ts'],
        },
      },
      {
        test: {
          name: 'browser',
          include: ['tests/**/*.test.ts'],
          globalSetup: 'tests/harness/build.ts',
          setupFiles: 'tests/harness/clean-up.ts',
          // Modules live on from file to file, and with them the worker's browser.
          isolate: false,
          maxWorkers: 4,
          sequence: { groupOrder: 1 },
          testTimeout: 120_000,
          hookTimeout: 120_000,
          // A busy machine takes its time for a window, and waiting ends when it is there.
          expect: { poll: { timeout: 20_000 } },
        },
      },
    ],
  },
});

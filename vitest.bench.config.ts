/*
 * Runs the benchmarks one file after another without isolation, and lets their console output
 * through as it comes.
 */
import { defineConfig } from 'vitest/config';

export default defineConfig({
  test: {
    include: ['tests/bench/*.bench.ts'],
    globalSetup: 'tests/harness/build.ts',
    setupFiles: 'tests/harness/clean-up.ts',
    isolate: false,
    fileParallelism: false,
    disableConsoleIntercept: true,
    testTimeout: 300_000,
    hookTimeout: 120_000,
  },
});

// Runs once before all browser tests: builds both extensions into a folder of this run's own.
import { mkdtemp, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { TestProject } from 'vitest/node';
import { buildExtensions } from '../../tools/bundles.mjs';
import { extensions } from '../../tools/firefox.ts';

declare module 'vitest' {
  export interface ProvidedContext {
    buildFolder: string;
  }
}

/** An empty page that gives tests the extension's interfaces and runs none of its code. */
export const blankPage = '/blank-test-page.html';

export default async function buildForTests(project: TestProject) {
  const buildFolder = await mkdtemp(join(tmpdir(), 'extensions-'));
  await buildExtensions(buildFolder);
  for (const { folder } of Object.values(extensions)) {
    await writeFile(join(buildFolder, folder, blankPage), '<!doctype html><p>Blank</p>');
  }
  project.provide('buildFolder', buildFolder);
  return () => rm(buildFolder, { recursive: true, force: true });
}

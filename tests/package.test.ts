/*
 * Checks the built extensions as they lie on disk, without a browser. The tests take their folder
 * from inject('buildFolder'), so the build has to be finished before they run. Paths that begin
 * with node_modules are relative, which ties the run to the directory that holds the installed
 * packages.
 */
import { execFile } from 'node:child_process';
import { readdir, readFile } from 'node:fs/promises';
import { join } from 'node:path';
import { expect, inject, test } from 'vitest';

test.each(['dark-theme', 'reading-assistant'])('the linter finds no error in %s', async (name) => {
  const folder = join(inject('buildFolder'), name);
  const { errors } = JSON.parse(await lint(folder)) as { errors: object[] };
  expect(errors).toEqual([]);
});

test('the scripts are the same wherever they are built', async () => {
  const folder = inject('buildFolder');
  const files = await readdir(folder, { recursive: true });
  const scripts = files.filter((file) => file.endsWith('.js'));
  // Promise.all keeps the order of scripts, so the index in the filter below pairs each name with
  // its own text.
  const texts = await Promise.all(scripts.map((file) => readFile(join(folder, file), 'utf8')));
  expect(scripts.filter((_, i) => texts[i]?.includes(process.cwd()))).toEqual([]);
  // With no script found at all, the check above would pass as well; this name proves that there
  // was something to search.
  expect(scripts).toContain(join('reading-assistant', 'remote', 'yarrowen.user.js'));
});

test('the userscript holds the license of every package in it', async () => {
  const file = join(inject('buildFolder'), 'reading-assistant', 'remote', 'yarrowen.user.js');
  const script = await readFile(file, 'utf8');
  const modules = script.matchAll(/^ *\/\/ node_modules\/((?:@[^/]+\/)?[^/]+)/gm);
  const packages = [...new Set(Array.from(modules, ([, name]) => name))];
  expect(packages).toContain('fflate');
  for (const name of packages) {
    const license = await readFile(`node_modules/${name}/LICENSE`, 'utf8');
    expect(script.includes(license), name).toBe(true);
  }
});

test('Noctilumen is offered only to browsers in which its content scripts can adopt sheets', async () => {
  const file = join(inject('buildFolder'), 'dark-theme', 'manifest.json');
  const manifest = JSON.parse(await readFile(file, 'utf8')) as Manifest;
  const versions = Object.values(manifest.browser_specific_settings).map((kind) =>
    parseInt(kind.strict_min_version),
  );
  expect(versions).toHaveLength(2);
  // parseInt stops at the first dot, so "153.0" counts as 153. The lower of the two versions
  // decides.
  expect(Math.min(...versions)).toBeGreaterThanOrEqual(153);
});

interface Manifest {
  browser_specific_settings: Record<'gecko' | 'gecko_android', { strict_min_version: string }>;
}

function lint(folder: string): Promise<string> {
  const linter = 'node_modules/.bin/addons-linter';
  // It ends with a failure when it finds errors; its report says which.
  return new Promise((resolve) => {
    // The promise is never rejected. If the linter prints nothing, JSON.parse in the test throws
    // instead.
    execFile(linter, ['--output', 'json', folder], (_failure, report) => resolve(report));
  });
}

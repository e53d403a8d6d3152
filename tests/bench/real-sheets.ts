/*
 * Builds large style sheets for benchmarks from two real frameworks, with names changed for each
 * copy.
 */
import { readFile } from 'node:fs/promises';
import { createRequire } from 'node:module';

const { resolve } = createRequire(import.meta.url);
const bootstrap = await readFile(resolve('bootstrap/dist/css/bootstrap.css'), 'utf8');
const bulma = await readFile(resolve('bulma/css/bulma.css'), 'utf8');

/** Some 6,800 rules for each copy, with classes and variables of their own. */
export function copySheets(count: number): string {
  const css = `${bootstrap}\n${bulma}`.replaceAll(/@charset[^;]*;/g, '');
  // In copy 0, `.btn` becomes `.v0btn` and `--bs-blue` becomes `--v0-bs-blue`, so copies do not
  // overlap.
  return Array.from({ length: count }, (_, i) =>
    css
      .replaceAll(/\.([a-z][\w-]*)(?=[^{}]*\{)/g, `.v${i}$1`)
      .replaceAll(/--(?=bs|bulma)/g, `--v${i}-`),
  ).join('\n');
}

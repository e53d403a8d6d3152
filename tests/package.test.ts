import { execFile } from 'node:child_process';
import { join } from 'node:path';
import { expect, inject, test } from 'vitest';

test.each(['dark-theme', 'reading-assistant'])('the linter finds no error in %s', async (name) => {
  const folder = join(inject('buildFolder'), name);
  const { errors } = JSON.parse(await lint(folder)) as { errors: object[] };
  expect(errors).toEqual([]);
});

function lint(folder: string): Promise<string> {
  const linter = 'node_modules/.bin/addons-linter';
  // It ends with a failure when it finds errors; its report says which.
  return new Promise((resolve) => {
    execFile(linter, ['--output', 'json', folder], (_failure, report) => resolve(report));
  });
}

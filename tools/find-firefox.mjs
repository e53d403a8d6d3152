import { accessSync, constants } from 'node:fs';
import { delimiter, join } from 'node:path';

const places = [
  ...(process.env.PATH ?? '')
    .split(delimiter)
    .flatMap((folder) => ['firefox-esr', 'firefox'].map((name) => join(folder, name))),
  '/Applications/Firefox.app/Contents/MacOS/firefox',
];

/** The Firefox that the variable FIREFOX names, else the first one installed. */
export function findFirefox() {
  return process.env.FIREFOX || places.find(isExecutable);
}

/** @param {string} path */
function isExecutable(path) {
  try {
    accessSync(path, constants.X_OK);
    return true;
  } catch {
    return false;
  }
}

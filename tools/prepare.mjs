// The first step of `npm start` and `npm test`: installs what this machine lacks. It runs before
// the packages are there, so it uses none.
import { execFileSync } from 'node:child_process';
import { existsSync, readFileSync } from 'node:fs';
import { dirname, join, resolve } from 'node:path';
import { fileURLToPath } from 'node:url';
import { findFirefox } from './find-firefox.mjs';

const root = resolve(dirname(fileURLToPath(import.meta.url)), '..');

if (!arePackagesInstalled()) run('npm', ['ci', '--no-audit', '--no-fund', '--loglevel=error']);

const debianPackages = [
  ...(findFirefox() ? [] : ['firefox-esr']),
  ...(hasChineseFont() ? [] : ['fonts-noto-cjk']),
  // The checker of exported books needs it.
  ...(hasJava() ? [] : ['default-jre-headless']),
];
if (debianPackages.length > 0) installDebianPackages(debianPackages);

function arePackagesInstalled() {
  const installed = join(root, 'node_modules/.package-lock.json');
  if (!existsSync(installed)) return false;
  const wanted = readPackages(join(root, 'package-lock.json'));
  const present = readPackages(installed);
  return Object.entries(wanted).every(
    ([path, { version, optional }]) =>
      path === '' || optional || present[path]?.version === version,
  );
}

/**
 * @param {string} lockFile
 * @returns {Record<string, { version: string, optional?: boolean }>}
 */
function readPackages(lockFile) {
  return JSON.parse(readFileSync(lockFile, 'utf8')).packages;
}

/** Where fontconfig is missing, as on other systems than Linux, fonts are not ours to install. */
function hasChineseFont() {
  if (process.platform !== 'linux') return true;
  try {
    return execFileSync('fc-list', [':lang=zh', 'family'], { encoding: 'utf8' }).trim() !== '';
  } catch {
    return false;
  }
}

function hasJava() {
  try {
    execFileSync('java', ['-version'], { stdio: 'ignore' });
    return true;
  } catch {
    return false;
  }
}

/** @param {string[]} names */
function installDebianPackages(names) {
  if (process.getuid?.() === 0 && existsSync('/usr/bin/apt-get')) {
    run('apt-get', ['update', '--quiet']);
    run('apt-get', ['install', '--yes', '--quiet', '--no-install-recommends', ...names]);
    return;
  }
  console.error(
    `Please install ${names.join(' and ')}, on Debian with: sudo apt install ${names.join(' ')}`,
  );
  if (names.includes('firefox-esr')) {
    console.error('Any other Firefox from version 153 will do: name its program in FIREFOX.');
    process.exit(1);
  }
}

/**
 * @param {string} command
 * @param {string[]} args
 */
function run(command, args) {
  const env = { ...process.env, DEBIAN_FRONTEND: 'noninteractive' };
  execFileSync(command, args, { cwd: root, env, stdio: 'inherit' });
}

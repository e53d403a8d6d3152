// Finds the file that stands for an address: see stand-in-site/README.md.
import { readFile, stat } from 'node:fs/promises';
import { join, resolve } from 'node:path';
import { root } from './bundles.mjs';

interface PageRow {
  /** Path and query on the site. */
  path: string;
  file: string;
  loggedIn: boolean;
}

const folder = join(root, 'stand-in-site');
const readingSite = join(folder, 'archiveofourown.org');

const readingSiteRows: Promise<PageRow[]> = Promise.all(
  ['reading.json', 'forms.json'].map((list) => readFile(join(readingSite, list), 'utf8')),
).then((lists) => lists.flatMap((list) => JSON.parse(list) as PageRow[]));

/** Hosts whose pages are those of an installed package, by its folder. */
const packages: Promise<Record<string, string>> = readFile(
  join(folder, 'packages.json'),
  'utf8',
).then((text) => JSON.parse(text));

/** Pages of the reading site differ for a reader who is logged in. */
export async function findStandInFile(url: URL, loggedIn: boolean): Promise<string | undefined> {
  const hostFolder = await findHostFolder(url.hostname.replace(/^www\./, ''));
  const path = resolve(hostFolder, `.${decodeURIComponent(url.pathname)}`);
  if (!path.startsWith(hostFolder)) return undefined;
  for (const candidate of [path, `${path}.html`, join(path, 'index.html')]) {
    if (await isFile(candidate)) return candidate;
  }
  if (hostFolder !== readingSite) return undefined;
  const row = findRow(await readingSiteRows, url, loggedIn);
  return row && join(readingSite, row.file);
}

async function findHostFolder(host: string): Promise<string> {
  const packageFolder = (await packages)[host];
  return packageFolder ? join(root, 'node_modules', packageFolder) : join(folder, host);
}

function findRow(rows: PageRow[], { pathname, search }: URL, loggedIn: boolean) {
  const samePath = rows.filter(({ path }) => path.split('?')[0] === pathname);
  const sameQuery = samePath.filter(({ path }) => path === pathname + search);
  const candidates = sameQuery.length > 0 ? sameQuery : samePath;
  return candidates.find((row) => row.loggedIn === loggedIn) ?? candidates[0];
}

async function isFile(path: string): Promise<boolean> {
  const stats = await stat(path).catch(() => undefined);
  return stats?.isFile() ?? false;
}

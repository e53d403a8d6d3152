/**
 * Online glossaries lie in public repositories. The code host serves their files, and so does a
 * mirror, for networks that cannot reach the host.
 */
const WEB_HOST = 'https://github.com';
const RAW_FILE_HOST = 'https://raw.githubusercontent.com';
const MIRROR_HOST = 'https://cdn.jsdelivr.net';

const RAW_FILE_PATH = /^\/([^/]+)\/([^/]+)\/(?:refs\/heads\/)?([^/]+)\/(.*[^/])$/;
const MIRROR_PATH = /^\/gh\/([^/]+)\/([^/@]+)@([^/]+)\/(.*[^/])$/;

interface GlossaryLocation {
  owner: string;
  repo: string;
  branch: string;
  /** Like the others, as it stands in the address. */
  path: string;
  isMirror: boolean;
  query: string;
}

export interface GlossaryUrlInfo {
  owner: string;
  repo: string;
  glossaryName: string;
  /** The file's page. */
  visitUrl: string;
  /** Where readers write to the maintainer. */
  feedbackUrl: string;
}

/** Gives nothing for an address where no glossary can be. */
export function parseGlossaryUrl(address: string): GlossaryUrlInfo | null {
  const location = locate(address);
  if (!location) return null;
  const { owner, repo, branch, path } = location;
  const glossaryName = getGlossaryName(address);
  const title = encodeURIComponent(`[术语表反馈] ${glossaryName}`);
  return {
    owner,
    repo,
    glossaryName,
    visitUrl: `${WEB_HOST}/${owner}/${repo}/blob/${branch}/${path}`,
    feedbackUrl: `${getNewIssueUrl(owner, repo)}?title=${title}`,
  };
}

export function getNewIssueUrl(owner: string, repo: string): string {
  return `${WEB_HOST}/${owner}/${repo}/issues/new`;
}

/** The same file's address on the mirror, or on the code host if this is the mirror's. */
export function getFallbackUrl(address: string): string | null {
  const location = locate(address);
  if (!location) return null;
  const { owner, repo, branch, path, isMirror, query } = location;
  return isMirror
    ? `${RAW_FILE_HOST}/${owner}/${repo}/${branch}/${path}${query}`
    : `${MIRROR_HOST}/gh/${owner}/${repo}@${branch}/${path}${query}`;
}

/** The name to show for a glossary: that of its file without the extension. */
export function getGlossaryName(address: string): string {
  return decode(getLastSegment(address).replace(/(?<=.)\.[^.]*$/, ''));
}

export function getFileName(address: string): string {
  return decode(getLastSegment(address));
}

function getLastSegment(address: string): string {
  const [path = ''] = address.split(/[?#]/);
  return path.slice(path.lastIndexOf('/') + 1);
}

function decode(name: string): string {
  try {
    return decodeURIComponent(name);
  } catch {
    // A "%" that escapes nothing.
    return name;
  }
}

function locate(address: string): GlossaryLocation | null {
  if (!URL.canParse(address)) return null;
  const { origin, pathname, search: query } = new URL(address);
  const isMirror = origin === MIRROR_HOST;
  if (!isMirror && origin !== RAW_FILE_HOST) return null;
  const [, owner, repo, branch, path] =
    (isMirror ? MIRROR_PATH : RAW_FILE_PATH).exec(pathname) ?? [];
  return owner && repo && branch && path ? { owner, repo, branch, path, isMirror, query } : null;
}

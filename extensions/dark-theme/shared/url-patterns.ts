/**
 * The language of every site list. An entry is one of two things:
 *
 * - `/expression/`: a regular expression, searched in the whole address;
 * - `[^][protocol://]host[:port][/path][$]`: "*" stands for any one host label or path segment, a
 *   leading "*" for any number of labels; the path is a prefix; "www." may come before the host.
 *   "^" forbids further host labels, "$" further path segments.
 */
import { cachedFactory } from './cached-factory.ts';
import { SiteExpression } from './site-expressions.ts';

const URL_CACHE_SIZE = 32;
const URL_MATCH_CACHE_SIZE = 32 * 1024;
const REGEXP_CACHE_SIZE = 1024;

export interface PreparedURLRecord {
  /** The top-level label first. */
  hostParts: string[];
  pathParts: string[];
  /** Empty for the protocol's own port. */
  port: string;
  /** With its colon. */
  protocol: string;
}

export interface PreparedPatternRecord extends PreparedURLRecord {
  exactStart: boolean;
  exactEnd: boolean;
}

/** Whether the address matches any entry of a short list; `isInListOptimized` serves long ones. */
export function isURLInList(url: string, list: string[]): boolean {
  return list.some((template) => isURLMatched(url, template));
}

export function isURLMatched(url: string, template: string): boolean {
  if (isRegExp(template)) return createRegExp(template)?.test(url) ?? false;
  return matchURLPattern(url, template);
}

function matchURLPattern(url: string, pattern: string): boolean {
  return matchPreparedURLPattern(prepareURL(url), preparePattern(pattern));
}

export function matchPreparedURLPattern(
  url: PreparedURLRecord | null,
  pattern: PreparedPatternRecord | null,
): boolean {
  if (!url || !pattern) return false;
  if (pattern.port !== '*' && pattern.port !== url.port) return false;
  if (pattern.protocol && pattern.protocol !== url.protocol) return false;
  return matchHost(url.hostParts, pattern) && matchPath(url.pathParts, pattern);
}

function matchHost(labels: string[], { hostParts, exactStart }: PreparedPatternRecord): boolean {
  const furtherLabels = labels.length - hostParts.length;
  if (furtherLabels < 0 || (exactStart && furtherLabels > 0)) return false;
  if (!hostParts.every((part, index) => part === '*' || part === labels[index])) return false;

  const takesAnySubdomain = hostParts.length < 2 || hostParts.at(-1) === '*';
  return (
    furtherLabels === 0 || takesAnySubdomain || (furtherLabels === 1 && labels.at(-1) === 'www')
  );
}

function matchPath(segments: string[], { pathParts, exactEnd }: PreparedPatternRecord): boolean {
  if (exactEnd && segments.length !== pathParts.length) return false;
  return (
    segments.length >= pathParts.length &&
    pathParts.every((part, index) => part === '*' || part === segments[index])
  );
}

export function isRegExp(template: string): boolean {
  return template.startsWith('/') && template.endsWith('/') && template.length > 2;
}

/** None for an expression that doesn't compile. */
export const createRegExp = cachedFactory((template: string): SiteExpression | null => {
  try {
    return new SiteExpression(template.slice(1, -1));
  } catch {
    // Users write these by hand; a broken one matches nothing.
    return null;
  }
}, REGEXP_CACHE_SIZE);

/** Whether an entry matches nothing any more because it takes too long. */
export function isTooSlow(template: string): boolean {
  return isRegExp(template) && createRegExp(template)?.isTooSlow === true;
}

/** None for a text that is no address. */
export const prepareURL = cachedFactory((text: string): PreparedURLRecord | null => {
  const url = parseURL(text);
  if (!url) return null;
  return {
    hostParts: splitHost(url.hostname),
    pathParts: splitPath(url.pathname),
    port: url.port,
    protocol: url.protocol,
  };
}, URL_CACHE_SIZE);

/** None for the empty text. */
export const preparePattern = cachedFactory((pattern: string): PreparedPatternRecord | null => {
  if (!pattern) return null;

  const exactStart = pattern.startsWith('^');
  const exactEnd = pattern.endsWith('$');
  // Addresses that people paste into a list have queries and fragments, which take no part.
  let rest = pattern.slice(exactStart ? 1 : 0, exactEnd ? -1 : undefined).replace(/[?#].*/s, '');

  let protocol = '';
  const protocolEnd = rest.indexOf('://');
  if (protocolEnd > 0) {
    protocol = rest.slice(0, protocolEnd + 1);
    rest = rest.slice(protocolEnd + 3);
  }

  const hostEnd = `${rest}/`.indexOf('/');
  const { hostName, port } = splitPort(rest.slice(0, hostEnd));
  return {
    hostParts: splitHost(hostName).map(normalizeLabel),
    pathParts: splitPath(rest.slice(hostEnd)),
    port,
    exactStart,
    exactEnd,
    protocol,
  };
}, URL_MATCH_CACHE_SIZE);

function splitPort(host: string): { hostName: string; port: string } {
  const addressEnd = host.startsWith('[') ? host.indexOf(']') : -1;
  const colon = host.lastIndexOf(':');
  const hasPort = colon > addressEnd;
  const hostName = hasPort ? host.slice(0, colon) : host;
  return {
    hostName: addressEnd > 0 ? normalizeIPv6(hostName) : hostName,
    port: hasPort ? host.slice(colon + 1) : '*',
  };
}

/** An IPv6 address has many spellings; the browser reports pages by this one. */
function normalizeIPv6(hostName: string): string {
  return parseURL(`http://${hostName}`)?.hostname ?? hostName;
}

/** People write "München" where the browser reports "xn--mnchen-3ya". */
function normalizeLabel(label: string): string {
  if (!/[A-Z\u0080-\uffff]/.test(label)) return label;
  return parseURL(`http://${label}`)?.hostname ?? label;
}

function splitHost(hostName: string): string[] {
  return hostName.split('.').reverse();
}

function splitPath(path: string): string[] {
  const [, ...segments] = path.split('/');
  if (segments.at(-1) === '') segments.pop();
  return segments;
}

function parseURL(text: string): URL | null {
  return URL.canParse(text) ? new URL(text) : null;
}

export function compareURLPatterns(a: string, b: string): number {
  return a.localeCompare(b);
}

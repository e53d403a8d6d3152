/**
 * Finds the entries of a long site list that match an address, in time that depends on the
 * address and hardly on the list: a tree over host labels, from the top-level label down, then over
 * path segments. Regular expressions and patterns with an anchor, a protocol or a port don't fit
 * the tree; they are few, and tried one by one.
 */
import type { SiteExpression } from './site-expressions.ts';
import {
  createRegExp,
  isRegExp,
  matchPreparedURLPattern,
  preparePattern,
  prepareURL,
} from './url-patterns.ts';
import type { PreparedPatternRecord, PreparedURLRecord } from './url-patterns.ts';

/**
 * The child under the empty key marks an end: in `hostNodes` the end of a host, from which the
 * paths start, in `pathNodes` the end of a path.
 */
interface URLIndexNode<T> {
  key: string;
  hostNodes?: Map<string, URLIndexNode<T>>;
  pathNodes?: Map<string, URLIndexNode<T>>;
  data?: T;
}

export interface URLTemplateIndex<T = true> extends URLIndexNode<T> {
  regexps: { regexp: SiteExpression; data: T }[];
  hardPatterns: { pattern: PreparedPatternRecord; data: T }[];
}

const END = '';

export function indexURLTemplateList(list: string[]): URLTemplateIndex;
export function indexURLTemplateList<T>(
  list: string[],
  assign: (template: string, index: number) => T,
): URLTemplateIndex<T>;
export function indexURLTemplateList(
  list: string[],
  assign: (template: string, index: number) => unknown = () => true,
): URLTemplateIndex<unknown> {
  const root: URLTemplateIndex<unknown> = { key: '', regexps: [], hardPatterns: [] };
  list.forEach((template, index) => {
    if (isRegExp(template)) {
      const regexp = createRegExp(template);
      if (regexp) root.regexps.push({ regexp, data: assign(template, index) });
      return;
    }
    const pattern = preparePattern(template);
    if (!pattern) return;
    const data = assign(template, index);
    if (isHardPattern(pattern)) {
      root.hardPatterns.push({ pattern, data });
    } else {
      addToTree(root, pattern, data);
    }
  });
  return root;
}

function isHardPattern({ exactStart, exactEnd, protocol, port }: PreparedPatternRecord): boolean {
  return exactStart || exactEnd || protocol !== '' || (port !== '' && port !== '*');
}

function addToTree<T>(root: URLIndexNode<T>, pattern: PreparedPatternRecord, data: T): void {
  let node = root;
  for (const key of [...pattern.hostParts, END]) {
    node = getOrAddChild((node.hostNodes ??= new Map()), key);
  }
  if (pattern.pathParts.length > 0) {
    for (const key of [...pattern.pathParts, END]) {
      node = getOrAddChild((node.pathNodes ??= new Map()), key);
    }
  }
  node.data = data;
}

function getOrAddChild<T>(nodes: Map<string, URLIndexNode<T>>, key: string): URLIndexNode<T> {
  let child = nodes.get(key);
  if (!child) {
    child = { key };
    nodes.set(key, child);
  }
  return child;
}

/** The data of every entry that matches, each value once; `firstOnly` may stop at the first. */
export function getURLMatchesFromIndexedList<T>(
  url: string,
  index: URLTemplateIndex<T>,
  firstOnly = false,
): T[] {
  const found = new Set<T>();
  const isDone = () => firstOnly && found.size > 0;

  for (const { regexp, data } of index.regexps) {
    if (regexp.test(url)) found.add(data);
    if (isDone()) return [...found];
  }

  const preparedURL = prepareURL(url);
  if (!preparedURL) return [...found];

  for (const { pattern, data } of index.hardPatterns) {
    if (matchPreparedURLPattern(preparedURL, pattern)) found.add(data);
    if (isDone()) return [...found];
  }

  searchTree(index, preparedURL, found, isDone);
  return [...found];
}

function searchTree<T>(
  root: URLIndexNode<T>,
  { hostParts, pathParts }: PreparedURLRecord,
  found: Set<T>,
  isDone: () => boolean,
): void {
  walkHost(root, 0);

  function walkHost(node: URLIndexNode<T>, depth: number): void {
    const label = hostParts[depth];
    const isOnlyWWWLeft = label === 'www' && depth === hostParts.length - 1;
    const end = node.hostNodes?.get(END);
    if (end && (label === undefined || node.key === '*' || isOnlyWWWLeft)) {
      if (end.data !== undefined) found.add(end.data);
      if (isDone()) return;
      walkPath(end, 0);
    }
    if (label === undefined) return;
    visit(node.hostNodes, label, (child) => walkHost(child, depth + 1));
  }

  function walkPath(node: URLIndexNode<T>, depth: number): void {
    const data = node.pathNodes?.get(END)?.data;
    if (data !== undefined) found.add(data);
    const segment = pathParts[depth];
    if (segment === undefined) return;
    visit(node.pathNodes, segment, (child) => walkPath(child, depth + 1));
  }

  function visit(
    nodes: Map<string, URLIndexNode<T>> | undefined,
    key: string,
    walk: (child: URLIndexNode<T>) => void,
  ): void {
    const wildcard = nodes?.get('*');
    if (wildcard) walk(wildcard);
    const exact = key === '*' ? undefined : nodes?.get(key);
    if (exact && !isDone()) walk(exact);
  }
}

export function isURLInIndexedList(url: string, index: URLTemplateIndex<unknown>): boolean {
  return getURLMatchesFromIndexedList(url, index, true).length > 0;
}

/** Site lists are replaced whole and never changed in place, so an index stays right. */
const indexedSiteLists = new WeakMap<string[], URLTemplateIndex>();

export function isInListOptimized(url: string, list: string[]): boolean {
  if (!url || list.length === 0) return false;
  let index = indexedSiteLists.get(list);
  if (!index) {
    index = indexURLTemplateList(list);
    indexedSiteLists.set(list, index);
  }
  return isURLInIndexedList(url, index);
}

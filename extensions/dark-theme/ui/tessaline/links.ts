/**
 * One place for one DOM node among the children of its parent, empty until the node is there. All
 * places in a parent are chained in the order of the page.
 */
export interface Link {
  node: Node | null;
  prev: Link | null;
  next: Link | null;
}

/** Places that follow each other, as a virtual node stands for them. */
export interface LinkRange {
  first: Link;
  last: Link;
}

export function createLink(node: Node | null, prev: Link | null): Link {
  const link: Link = { node, prev, next: prev && prev.next };
  if (link.next) link.next.prev = link;
  if (prev) prev.next = link;
  return link;
}

export function* linksOf({ first, last }: LinkRange): Generator<Link> {
  for (let link: Link | null = first; link; link = link === last ? null : link.next) yield link;
}

/** Puts a range where another stood, which keeps its order for whoever still reads it. */
export function replaceRange(old: LinkRange, range: LinkRange): void {
  range.first.prev = old.first.prev;
  range.last.next = old.last.next;
  if (range.first.prev) range.first.prev.next = range.first;
  if (range.last.next) range.last.next.prev = range.last;
}

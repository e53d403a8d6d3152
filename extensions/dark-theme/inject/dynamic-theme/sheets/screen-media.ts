/** A query with a medium, such as "not print and (color)". A bare condition has none. */
const mediumPattern = /^(?:(not|only) )?([a-z]+)(?: and (.+))?$/;

/** Gives the media text that holds wherever the queries do, but on screens only. */
export function limitToScreen(queries: Iterable<string>): string {
  const list = Array.from(queries);
  if (list.length === 0) return 'screen';
  const limited = list.map(limitQuery).filter((query) => query !== null);
  return limited.length > 0 ? limited.join(', ') : 'not all';
}

/** Gives nothing for a query that no screen meets. */
function limitQuery(query: string): string | null {
  const [isMatch, prefix, medium, condition] = mediumPattern.exec(query) ?? [];
  if (!isMatch) return `screen and (${query})`;
  const isForScreen = medium === 'screen' || medium === 'all';
  if (prefix !== 'not') {
    if (!isForScreen) return null;
    return condition ? `screen and ${condition}` : 'screen';
  }
  if (!isForScreen) return 'screen';
  return condition ? `screen and (not (${condition}))` : null;
}

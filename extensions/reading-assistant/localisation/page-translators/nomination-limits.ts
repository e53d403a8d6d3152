/** Puts together what the site says in one sentence about how many tags a user may nominate. */
export function translateNominationRule(text: string): string {
  // Gives a list of one clause or none, so that missing limits vanish when the lists are spread
  // and joined. The number must stand directly before the word.
  const find = (word: string, clause: string): string[] => {
    const [, count] = new RegExp(`([\\d,]+) ${word}`).exec(text) ?? [];
    return count ? [`${count} ${clause}`] : [];
  };
  const fandoms = find('fandoms', '个同人圈');
  const perFandom = [...find('characters', '个角色'), ...find('relationships', '对关系')];
  const additional = find('additional tags', '个附加标签');

  // "for each one" is enough by itself: "up to 3 characters for each one" names no number of
  // fandoms, so total is empty and just the clause for each fandom is written.
  const isPerFandom = fandoms.length > 0 || text.includes('for each one');
  const isExtra = text.includes('You can also nominate');
  const total = isPerFandom ? fandoms : [...perFandom, ...(isExtra ? [] : additional)];
  const clauses: string[] = [];
  if (total.length > 0) clauses.push(`最多可提名 ${total.join('和 ')}`);
  if (isPerFandom && perFandom.length > 0) {
    clauses.push(`最多可为每个同人圈提名 ${perFandom.join('和 ')}`);
  }
  const limits = clauses.length > 0 ? `您${clauses.join('，')}。` : '';
  const extra =
    isExtra && additional.length > 0 ? ` 您也可以最多提名 ${additional.join('')}。` : '';
  // With no limit recognised, the English sentence is returned unchanged.
  return (limits + extra).trim() || text;
}

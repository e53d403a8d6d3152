/** On single texts, so that no name is changed; the links between them stay. */
const phrases: [pattern: RegExp, chinese: string][] = [
  [/([\d,]+)\s+more\s+users?/g, '$1 位用户'],
  [/([\d,]+)\s+guests?/g, '$1 位访客'],
  [/\s*as well as\s*/g, ' ，以及 '],
  [/^, and $/, '，和 '],
  [/\s+and\s+/g, ' 和 '],
  [/,\s/g, '，'],
  [/\s*left kudos on this work!/g, '点赞了此作品！'],
];

/** The site replaces the paragraph when a reader leaves kudos. */
export function translateKudosSection(): void {
  // The flag on the element allows one observer for each section, however often this is called.
  const section = document.getElementById('kudos');
  if (!section || section.dataset.kudosObserverAttached) return;
  section.dataset.kudosObserverAttached = 'true';
  // Watches the section, which outlives the replaced paragraph. Only added and removed nodes are
  // reported, so the changes to node.data below do not set it off again.
  new MutationObserver(() => translateParagraphContent(section)).observe(section, {
    childList: true,
    subtree: true,
  });
  translateParagraphContent(section);
}

function translateParagraphContent(section: HTMLElement): void {
  const paragraph = section.querySelector('p.kudos');
  if (!paragraph) return;
  const walker = document.createTreeWalker(paragraph, NodeFilter.SHOW_TEXT);
  for (let node = walker.nextNode() as Text | null; node; node = walker.nextNode() as Text | null) {
    // Text directly inside a link is a name and is skipped, except in the link that shows more
    // users.
    if (node.parentElement?.matches('a:not(#kudos_more_link)')) continue;
    // The phrases apply in turn: "1,200 guests left kudos on this work!" becomes "1,200
    // 位访客点赞了此作品！". The comma in the number stays because the comma rule needs white space after
    // it.
    const text = phrases.reduce(
      (rest, [pattern, chinese]) => rest.replace(pattern, chinese),
      node.data,
    );
    if (text !== node.data) node.data = text;
  }
}

/** Keeps the site's own link to the search of works. */
export function writeBookmarkSearchResults(body: Element): void {
  const heading = body.querySelector('h4');
  if (heading) heading.textContent = '书签搜索：结果';
  const paragraph = body.querySelector('p');
  const link = paragraph?.querySelector('a[href="/works/search"]');
  if (!paragraph || !link) return;
  link.textContent = '“作品搜索”';
  paragraph.replaceChildren(
    '结果按相关性排序。每个书签都是一条单独的结果，因此列表会包含同一作品的所有书签。如果您想搜索作品而不是书签，请使用 ',
    link,
    ' 。',
  );
}

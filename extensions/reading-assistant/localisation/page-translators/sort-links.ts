import { isLocalised } from '../localised-mark.ts';

const directions = new Map([
  ['sort up', '升序'],
  ['sort down', '降序'],
]);

/** The first that a link contains is what it sorts by. */
const labels: [english: string, chinese: string][] = [
  ['Bookmarks', '书签'],
  ['Comment Threads', '评论串'],
  ['Date', '日期'],
  ['Fandom', '同人圈'],
  ['Hits', '点击'],
  ['Kudos ♥', '点赞'],
  ['Kudos', '点赞'],
  ['Prompter', '梗提供者'],
  ['Subscriptions', '订阅列表'],
  ['Word Count', '字数统计'],
];

/** A link that is done has a Chinese title. */
export function translateSortButtons(): void {
  for (const link of document.querySelectorAll<HTMLAnchorElement>('a[title^="sort "]')) {
    const direction = directions.get(link.title);
    if (!direction || isLocalised(link)) continue;
    link.title = direction;
    for (const node of link.childNodes) {
      if (!(node instanceof Text)) continue;
      const label = labels.find(([english]) => node.data.includes(english));
      if (label) node.data = node.data.replace(...label);
    }
  }
}

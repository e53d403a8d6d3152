/** A shortened label takes the first that begins so. */
const labels = new Map([
  ['Hits', '点击量'],
  ['Kudos', '点赞数'],
  ['Comment Threads', '评论串'],
  ['Comment Thread Count', '评论串数'],
  ['Bookmarks', '书签'],
  ['Subscriptions', '订阅列表'],
  ['Word Count', '字数'],
  ['Most Recent', '最近发布'],
  ['Oldest', '最早发布'],
]);

/** In the units of the image: "Word" and "Count" below it are one label. */
const LINE_DISTANCE = 20;

/** The chart is an image that the site draws after the page has loaded. */
export function translateStatsChart(): void {
  const container = document.getElementById('stat_chart');
  if (!container || container.dataset.chartObserverAttached) return;
  container.dataset.chartObserverAttached = 'true';
  const observer = new MutationObserver(translate);
  observer.observe(container, { childList: true, subtree: true });
  translate();

  function translate(): void {
    const image = container!.querySelector('svg');
    if (image && translateSVGText(image)) observer.disconnect();
  }
}

/** Says whether the image has any text yet. */
function translateSVGText(image: SVGElement): boolean {
  const texts = [...image.querySelectorAll('text')];
  const firstLines: Element[] = [];
  for (const element of texts) {
    const text = element.textContent.trim();
    if (text === '') continue;
    if (text === 'Word') firstLines.push(element);
    else if (firstLines.length > 0 && 'Count'.startsWith(withoutEllipsis(text))) {
      joinLines(firstLines.pop()!, element);
    } else {
      const label = translateTitle(text) ?? findLabel(text);
      if (label) element.textContent = label;
    }
  }
  return texts.length > 0;
}

function joinLines(first: Element, second: Element): void {
  const distance = Number(first.getAttribute('y')) - Number(second.getAttribute('y'));
  if (!(Math.abs(distance) < LINE_DISTANCE)) return;
  first.textContent = '字数';
  second.textContent = '';
}

/** "Top Five By Hits" */
function translateTitle(text: string): string | undefined {
  const [, end, category = ''] = /^(Top|Bottom) Five By (.+)$/.exec(text) ?? [];
  return end && `按${labels.get(category) ?? category}排名${end === 'Top' ? '前五' : '后五'}`;
}

function findLabel(text: string): string | undefined {
  const shortened = withoutEllipsis(text);
  if (shortened === text || shortened === '') return labels.get(text);
  const key = [...labels.keys()].find((label) => label.startsWith(shortened));
  return key && labels.get(key);
}

function withoutEllipsis(text: string): string {
  return text.includes('…') ? text.replace('…', '') : text.replace(/\.{3}$/, '');
}

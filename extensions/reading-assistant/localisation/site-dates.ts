import { findMatching } from './matching-elements.ts';
import { fetchTranslatedText, transText } from './text-lookup.ts';

const CONTAINERS = [
  '.header.module .meta span.published',
  'li.collection .summary p',
  '.comment .posted.datetime',
  '.comment .edited.datetime',
  'dd.datetime',
  'p:has(> span.datetime)',
  'p.caution.notice > span',
  'p.notice > span',
  'div.flash.notice span.datetime',
].join(', ');

export function reformatDates(roots: ParentNode[]): void {
  for (const day of findMatching(roots, 'abbr.day')) {
    const container = day.closest<HTMLElement>(CONTAINERS);
    if (container) reformatDateInElement(container);
  }
}

/** The site gives a date in pieces, which stand in the order of English. */
function reformatDateInElement(container: HTMLElement): void {
  if (container.dataset.reformatted) return;
  const find = (selector: string) => container.querySelector(selector);
  const [day, date, month, year] = ['abbr.day', 'span.date', 'abbr.month', 'span.year'].map(find);
  if (!day || !date || !month || !year) return;
  const time = find('span.time');
  const zone = find('abbr.timezone');

  const text = [
    `${year.textContent}年${translate(month.textContent)}${date.textContent}日`,
    translate(day.getAttribute('title') ?? day.textContent),
    time ? formatTime(time.textContent) : '',
    zone?.textContent ?? 'UTC',
  ].join(' ');
  // Some dates stand in what people wrote, with a text of the site before them.
  const label = day.previousSibling;
  if (label instanceof Text) label.data = transText(label.data) || label.data;
  // After it may follow more, such as the reader's own time.
  const pieces = document.createRange();
  pieces.setStartBefore(day);
  pieces.setEndAfter(zone ?? time ?? year);
  pieces.deleteContents();
  pieces.insertNode(new Text(text));
  container.dataset.reformatted = 'true';
}

function translate(text: string): string {
  return fetchTranslatedText(text) || text;
}

function formatTime(time: string): string {
  const clock = time.slice(0, -2);
  if (time.endsWith('PM')) return `下午 ${clock}`;
  if (time.endsWith('AM')) return `${clock.startsWith('12') ? '凌晨' : '上午'} ${clock}`;
  return time;
}

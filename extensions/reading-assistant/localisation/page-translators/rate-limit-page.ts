/*
 * Rewrites the page shown for too many requests in a single pass: title, headings, the first two
 * paragraphs and the footer. Each part is looked up separately and left alone if it is missing.
 * The mark on the body, set last, makes further calls return at once.
 */
import { isLocalised, markLocalised } from '../localised-mark.ts';
import { relabel, setText } from './set-text.ts';

/** What the network in front of the site shows when pages are opened too fast. */
export function translateTooManyRequestsPage(): void {
  if (isLocalised(document.body)) return;
  document.title = '请求过于频繁！ | AO3 作品库';
  const beta = Object.assign(document.createElement('sup'), { textContent: 'beta' });
  document.querySelector('header h1')?.replaceChildren('AO3 作品库 ', beta);
  const heading = document.querySelector('main h2');
  const logo = heading?.querySelector('img.logo');
  // The logo is put back as the same element, since replaceChildren would otherwise drop it. A
  // heading without a logo is not touched.
  if (logo) heading?.replaceChildren(logo, ' 请求页面过于频繁。');
  translateParagraphs(document.querySelectorAll('main p'));
  translateFooter(document.querySelector('footer small'));
  markLocalised(document.body);
}

/**
 * Destructuring takes the first two paragraphs by position; with fewer than two, neither is
 * changed.
 */
function translateParagraphs([explanation, contact]: NodeListOf<Element>): void {
  if (!explanation || !contact) return;
  explanation.textContent =
    '为保护系统，您的操作已被阻止。请减少同时加载的页面数量或放慢浏览速度，并在几分钟后重试。';
  const link = contact.querySelector('a');
  if (link) contact.replaceChildren('如果问题依旧存在，请 ', relabel(link, '联系支持团队'), ' 。');
}

function translateFooter(footer: Element | null): void {
  if (!footer) return;
  // The labels are known only by their order, so they are written just when there are exactly two.
  const [ray, address, ...others] = footer.querySelectorAll('b');
  if (ray && address && others.length === 0) {
    ray.textContent = 'Ray ID：';
    address.textContent = '您的 IP：';
  }
  setText(footer, '#client-ip-reveal', '显示 IP');
}

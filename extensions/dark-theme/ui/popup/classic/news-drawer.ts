/*
 * Draws the news drawer: the first items of the list and, if there are more, a link to the blog.
 * Items are taken in the order in which they come, without sorting. Opening one only reports it
 * through `onNewsOpen`; marking it as read is left to the caller, whose new props then change the
 * look.
 */
import { BLOG_URL } from '../../../shared/build-constants.ts';
import { getUILanguage } from '../../../shared/platform.ts';
import type { NewsItemRecord } from '../../../shared/ui-data.ts';
import { getLocalMessage } from '../../services/local-message.ts';
import { m } from '../../tessaline/index.ts';
import type { Child } from '../../tessaline/index.ts';
import { drawImage } from '../news.ts';
import { outsideLink } from '../../services/outside-link.ts';
import { Drawer } from './drawer.ts';

const NEWS_COUNT = 2;

interface NewsGroupProps {
  news: NewsItemRecord[];
  expanded: boolean;
  isUnasked: boolean;
  onNewsOpen: (...items: NewsItemRecord[]) => void;
  onClose: () => void;
}

export function NewsGroup(props: NewsGroupProps): Child {
  const { news, expanded, isUnasked, onNewsOpen, onClose } = props;
  // Looks only at the items that are not drawn. Of five items with just the fourth unread, the
  // link gets the mark; an unread item among the first two carries its own. With two items or
  // fewer the slice is empty, and the link is left out anyway.
  const isMoreUnread = news.slice(NEWS_COUNT).some(({ read }) => !read);
  return m(
    Drawer,
    {
      block: 'news',
      title: getLocalMessage('news'),
      isExpanded: expanded,
      isUnasked,
      onClose,
    },
    m(
      'div',
      { class: 'news__list' },
      ...news
        .slice(0, NEWS_COUNT)
        .map((item) => m(NewsEvent, { item, onClick: () => onNewsOpen(item) })),
      news.length > NEWS_COUNT
        ? m(
            'a',
            {
              class: ['news__read-more', { 'news__read-more--unread': isMoreUnread }],
              ...outsideLink(BLOG_URL),
              // Hands over the whole list, the drawn items and those already read included, so the
              // receiver has to pick out the unread ones.
              onclick: () => onNewsOpen(...news),
            },
            getLocalMessage('read_more'),
          )
        : null,
    ),
  );
}

function NewsEvent({ item, onClick }: { item: NewsItemRecord; onClick: () => void }): Child {
  const { read, icon, date, headline, url } = item;
  return m(
    'div',
    { class: ['news__event', { 'news__event--unread': !read, 'news__event--has-icon': icon }] },
    m(
      'a',
      { class: 'news__event__link', ...outsideLink(url), onclick: onClick },
      icon ? m('span', { class: 'news__event__icon', style: drawImage(icon) }) : null,
      m('span', { class: 'news__event__date' }, formatDate(date)),
      headline,
    ),
  );
}

/**
 * A date that can't be read gives an empty text. Checking this first also matters for the
 * fallback, since `toISOString` throws on an invalid date. American English gives a text like 'Mar
 * 5'; the fallback gives year, month and day in digits, by UTC instead of local time.
 */
function formatDate(text: string): string {
  const date = new Date(text);
  if (Number.isNaN(date.getTime())) return '';
  try {
    return date.toLocaleDateString(getUILanguage(), { month: 'short', day: 'numeric' });
  } catch {
    // The browser's language is none that dates can be written in.
    return date.toISOString().slice(0, 10);
  }
}

/*
 * Shows the latest news item as a strip and in a popover that slides in by itself while the item
 * is unread. The store keeps whether the popover is open, whether it has already moved, and the
 * pending timer. A render may start the timer, the timer opens the popover, and closing it marks
 * the item as read.
 */
import { HOMEPAGE_URL } from '../../../shared/build-constants.ts';
import type { NewsItemRecord } from '../../../shared/ui-data.ts';
import type { PageBodyProps } from '../../page-props.ts';
import { getComponentContext, m } from '../../tessaline/index.ts';
import type { Child } from '../../tessaline/index.ts';
import { CloseButton } from '../close-button.ts';
import { drawImage, isFresh, SLIDE_IN_DELAY } from '../news.ts';
import { outsideLink } from '../../services/outside-link.ts';

const birthday: NewsItemRecord = {
  id: 'birthday',
  date: '2024-07-07T00:00:00Z',
  headline: 'On July 7th we celebrate 10 years!',
  url: `${HOMEPAGE_URL}/timeline/`,
  icon: '/ui/assets/images/birthday-icon.svg',
};
/**
 * Months count from zero, so 7 is August: the birthday strip ends as 2 August 2024 begins in local
 * time.
 */
const birthdayEnd = new Date(2024, 7, 2);

/**
 * Kept in the store, as a plain variable would be lost at the next render. The timer is missing
 * until it is first needed.
 */
interface NewsStore {
  expanded: boolean;
  didNewsSlideIn: boolean;
  timer?: ReturnType<typeof setTimeout>;
}

export function NewsSection({ data, actions }: PageBodyProps): Child {
  const context = getComponentContext()!;
  const store = context.getStore<NewsStore>({ expanded: false, didNewsSlideIn: false });
  const [newest] = data.news;
  // With no news there is nothing to mark, and the call is skipped.
  const markAsRead = () => newest && actions.markNewsAsRead([newest.id]);

  function setExpanded(expanded: boolean): void {
    store.expanded = expanded;
    // Set on closing too, so that the popover does not slide in again after it has been dismissed.
    store.didNewsSlideIn = true;
    context.refresh();
  }

  function close(): void {
    markAsRead();
    setExpanded(false);
  }

  context.onRender(() => {
    if (!newest || newest.read || store.didNewsSlideIn) return;
    // Renders can follow one another within the delay; `??=` keeps the first timer instead of
    // starting one for each.
    store.timer ??= setTimeout(() => setExpanded(true), SLIDE_IN_DELAY);
  });
  // A timer left running would refresh a component that is gone.
  context.onRemove(() => clearTimeout(store.timer));

  const drawStrip = () => {
    // The birthday link has no click handler, so following it leaves the newest item unread.
    if (new Date() < birthdayEnd) return m(NewsLink, { news: birthday, isSmall: true });
    return newest ? m(NewsLink, { news: newest, isSmall: true, onClick: markAsRead }) : null;
  };

  return m(
    'div',
    {
      class: ['news-section', { 'news-section--expanded': store.expanded }],
      role: 'complementary',
    },
    drawStrip(),
    m(
      'div',
      { class: 'news-section__popover', inert: !store.expanded },
      m(
        'div',
        { class: 'news-section__popover__top' },
        m('span', { class: 'news-section__title' }, "What's New"),
        m(CloseButton, { class: 'news-section__close', onClick: close }),
      ),
      newest ? m(NewsLink, { news: newest, onClick: markAsRead }) : null,
    ),
  );
}

interface NewsLinkProps {
  news: NewsItemRecord;
  isSmall?: boolean;
  onClick?: () => void;
}

/**
 * An item is highlighted only if it is both unread and fresh. The birthday item has no `read`
 * value, which counts as unread.
 */
function NewsLink({ news, isSmall, onClick }: NewsLinkProps): Child {
  return m(
    'a',
    {
      class: [
        'news-section__news',
        {
          'news-section__news--highlight': !news.read && isFresh(news),
          'news-section__news--has-icon': news.icon,
          'news-section__news--small': isSmall,
        },
      ],
      ...outsideLink(news.url),
      onclick: onClick,
    },
    news.icon
      ? m('span', { class: 'news-section__news__icon', style: drawImage(news.icon) })
      : null,
    m('span', { class: 'news-section__news__text' }, news.headline),
  );
}

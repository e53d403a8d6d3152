/*
 * Draws the help link and the buttons for the news and mobile drawers. It keeps no state: the
 * caller says which drawer is open and decides what a click does.
 */
import { getHelpURL } from '../../../shared/site-addresses.ts';
import { Button } from '../../controls/button.ts';
import { getLocalMessage } from '../../services/local-message.ts';
import { m } from '../../tessaline/index.ts';
import type { Child } from '../../tessaline/index.ts';
import { outsideLink } from '../../services/outside-link.ts';
import { PhoneIcon } from './mobile-links.ts';

interface FooterProps {
  openDrawer: 'news' | 'mobile' | null;
  unreadCount: number;
  onNewsClick: () => void;
  onMobileClick: () => void;
}

export function Footer({
  openDrawer,
  unreadCount,
  onNewsClick,
  onMobileClick,
}: FooterProps): Child {
  // The name is also the key of the button's message. A count shows only while its drawer is
  // closed: 3 unread give 3, but nothing once the news are open. The mobile button passes no
  // count, so it falls to 0 and shows none.
  const drawButton = (name: 'news' | 'mobile', onclick: () => void, icon?: Child, count = 0) =>
    m(
      Button,
      {
        'class': ['news-button', { 'news-button--active': openDrawer === name }],
        'aria-expanded': String(openDrawer === name),
        'data-count': openDrawer !== name && count > 0 && count,
        onclick,
      },
      icon,
      getLocalMessage(name),
    );
  return m(
    'footer',
    null,
    m(
      'div',
      { class: 'footer-buttons' },
      m('a', { class: 'footer-help-link', ...outsideLink(getHelpURL()) }, getLocalMessage('help')),
      drawButton('news', onNewsClick, null, unreadCount),
      drawButton('mobile', onMobileClick, m(PhoneIcon)),
    ),
  );
}

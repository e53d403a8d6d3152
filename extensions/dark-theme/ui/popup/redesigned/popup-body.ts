/*
 * Builds the whole body of the redesigned popup: logo, pages, donation link, news and the overlay.
 * The popup's data and actions go only to the pages and the news; the rest is fixed content. On
 * mobile it also suppresses the context menu, except within input fields.
 */
import { isMobile } from '../../../shared/platform.ts';
import { DONATE_URL, HOMEPAGE_URL } from '../../../shared/build-constants.ts';
import { getLocalMessage } from '../../services/local-message.ts';
import { Overlay } from '../../controls/overlay.ts';
import { getComponentContext, m } from '../../tessaline/index.ts';
import type { Child } from '../../tessaline/index.ts';
import { outsideLink } from '../../services/outside-link.ts';
import type { PopupProps } from '../popup-props.ts';
import { NewsSection } from './news-section.ts';
import { Pages } from './pages.ts';

export function RedesignedPopupBody(props: PopupProps): Child {
  // Done on creation rather than in the render itself, which runs again whenever the data changes.
  getComponentContext()!.onCreate(() => {
    if (isMobile) addEventListener('contextmenu', keepContextMenuClosed);
  });
  return m(
    'body',
    null,
    m('section', { class: 'm-section', role: 'banner' }, m(Logo)),
    m('section', { class: 'm-section pages-section', role: 'main' }, m(Pages, props)),
    m('section', { class: 'm-section', role: 'contentinfo' }, m(DonateGroup)),
    m(NewsSection, props),
    m(Overlay, {}),
  );
}

/** Gecko offers to paste only where nobody prevents the event. */
function keepContextMenuClosed(event: Event): void {
  // The press may land on a child element, so the ancestors are searched for an input as well.
  if (!(event.target as Element).closest('input')) event.preventDefault();
}

function Logo(): Child {
  return m('a', { class: 'm-logo', ...outsideLink(HOMEPAGE_URL) }, 'Noctilumen');
}

/**
 * Drawn for a view box of 16 by 16 units; another size of box would crop or shrink the heart.
 */
const HEART = 'M8 14S2 10.3 2 6.2A3.2 3.2 0 0 1 8 4.6a3.2 3.2 0 0 1 6 1.6C14 10.3 8 14 8 14z';

/**
 * The icon takes its colour from the surrounding text through currentColor. It is hidden from
 * screen readers, as the text beside it already names the link.
 */
function DonateGroup(): Child {
  return m(
    'div',
    { class: 'm-donate-group' },
    m(
      'a',
      { class: 'm-donate-button', ...outsideLink(DONATE_URL) },
      m(
        'span',
        { class: 'm-donate-button__icon' },
        m(
          'svg',
          { 'viewBox': '0 0 16 16', 'fill': 'currentColor', 'aria-hidden': 'true' },
          m('path', { d: HEART }),
        ),
      ),
      m('span', { class: 'm-donate-button__text' }, getLocalMessage('donate')),
    ),
    m('label', { class: 'm-donate-description' }, 'This project is sponsored by you'),
  );
}

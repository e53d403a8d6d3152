/*
 * Draws the drawer that presents the mobile edition: a title in two parts with a phone outline, a
 * text with a link to learn more, two system icons and a QR code picture. Nothing is stored here.
 * The caller decides through `expanded` whether the drawer is open, and a wish to close it only
 * goes back through `onClose`.
 */
import { MOBILE_URL } from '../../../shared/build-constants.ts';
import { getLocalMessage } from '../../services/local-message.ts';
import { m } from '../../tessaline/index.ts';
import type { Child } from '../../tessaline/index.ts';
import { outsideLink } from '../../services/outside-link.ts';
import { Drawer } from './drawer.ts';

interface MobileLinksProps {
  expanded: boolean;
  onClose: () => void;
}

export function MobileLinks({ expanded, onClose }: MobileLinksProps): Child {
  // `file` is a bare name without folder or ending: 'icon-apple-white' becomes
  // '../assets/images/icon-apple-white.svg'.
  const drawSystem = (name: string, file: string) =>
    m('img', { class: 'news__os-icon', src: `../assets/images/${file}.svg`, alt: name });
  const title = [
    m(
      'span',
      null,
      m('span', { class: 'news__header__text__noctilumen' }, 'Noctilumen'),
      ' ',
      m('span', { class: 'news__header__text__mobile' }, 'Mobile'),
    ),
    m(PhoneIcon),
  ];
  return m(
    Drawer,
    { block: 'news', title, isExpanded: expanded, onClose },
    m(
      'div',
      { class: 'news__list' },
      m(
        'div',
        { class: 'news__mobile' },
        m(
          'div',
          null,
          getLocalMessage('mobile_text'),
          m(
            'a',
            { class: 'news__mobile__learn-more', ...outsideLink(MOBILE_URL) },
            getLocalMessage('learn_more'),
          ),
          drawSystem('Android', 'icon-android-dark'),
          drawSystem('iOS', 'icon-apple-white'),
        ),
        m('img', {
          class: 'news__qr-code',
          src: '../assets/images/mobile-qr-code-firefox.png',
          alt: MOBILE_URL,
        }),
      ),
    ),
  );
}

/**
 * The lines take `currentColor`, so the icon follows the colour of the text around it. Screen
 * readers skip it, as the title has words of its own.
 */
export function PhoneIcon(): Child {
  return m(
    'svg',
    {
      'viewBox': '0 0 16 16',
      'fill': 'none',
      'stroke': 'currentColor',
      'stroke-width': 1.5,
      'aria-hidden': 'true',
    },
    m('rect', { x: 3, y: 1, width: 10, height: 14, rx: 2 }),
    m('path', { 'd': 'M6,13 h4', 'stroke-width': 1 }),
  );
}

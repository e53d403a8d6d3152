/*
 * Draws the tab with the extension's version and its outside links. Which links appear depends on
 * the platform and on the highlights in the page's data, and each is drawn by the same helper in a
 * line of its own.
 */
import {
  DONATE_URL,
  MOBILE_URL,
  PAYMENT_URL,
  PRIVACY_URL,
  TERMS_URL,
} from '../../shared/build-constants.ts';
import { isMobile } from '../../shared/platform.ts';
import { getHelpURL } from '../../shared/site-addresses.ts';
import type { PageBodyProps } from '../page-props.ts';
import { getLocalMessage } from '../services/local-message.ts';
import { outsideLink } from '../services/outside-link.ts';
import { m } from '../tessaline/index.ts';
import type { Child } from '../tessaline/index.ts';

export function AboutTab({ data }: PageBodyProps): Child {
  // Phones get the link at all times and it leads to the payment page. Elsewhere it shows only
  // during the anniversary highlight and leads to the donation page.
  const isSupportOffered = isMobile || data.uiHighlights.includes('anniversary');
  return m(
    'div',
    { class: 'settings-tab about-tab' },
    m('div', null, m(AppVersion)),
    drawLink('Privacy Policy', PRIVACY_URL),
    drawLink('Terms of Use', TERMS_URL),
    isMobile ? null : drawLink(getLocalMessage('mobile'), MOBILE_URL),
    drawLink(getLocalMessage('help'), getHelpURL()),
    isSupportOffered
      ? drawLink(getLocalMessage('pay_for_using'), isMobile ? PAYMENT_URL : DONATE_URL)
      : null,
  );
}

function AppVersion(): Child {
  // Read from the manifest, so the number needs no second place to be kept up to date.
  const { version } = browser.runtime.getManifest();
  return m('label', { class: 'noctilumen-version' }, `${getLocalMessage('version')} ${version}`);
}

function drawLink(text: string, address: string): Child {
  // English and the browser's language, which may run from right to left, stand below each other.
  return m('div', null, m('a', outsideLink(address), m('bdi', null, text)));
}

/*
 * Draws the anniversary block with its message and a donation link, and tells whether it is due.
 * That rests on uiHighlights alone; no date is worked out here.
 */
import { DONATE_URL, HOMEPAGE_URL } from '../../../shared/build-constants.ts';
import type { UIDataRecord } from '../../../shared/ui-data.ts';
import { getLocalMessage } from '../../services/local-message.ts';
import { m } from '../../tessaline/index.ts';
import type { Child } from '../../tessaline/index.ts';
import { outsideLink } from '../../services/outside-link.ts';

export function isAnniversary({ uiHighlights }: UIDataRecord): boolean {
  return uiHighlights.includes('anniversary');
}

export function AnniversaryBlock(): Child {
  return m(
    'div',
    { class: 'birthday-container' },
    m('img', { class: 'birthday-icon', src: '../assets/images/birthday-icon.svg', alt: '🎉' }),
    m('span', null, ...drawMessage(getLocalMessage('we_celebrate_10_years'))),
    m(DonateLink),
  );
}

export function DonateLink(): Child {
  const link = outsideLink(DONATE_URL);
  return m('a', { class: 'donate-link', ...link }, getLocalMessage('pay_for_using'));
}

/** From the number to the end of its sentence, the message leads to the story of those years. */
function drawMessage(text: string): Child[] {
  // "We turn 10 years old. Thanks!" splits into "We turn ", "10 years old" and ". Thanks!". A
  // translation without a 10, or without a full stop after it, doesn't match and is shown whole,
  // with no link.
  const [, before, years, after] = /^([^]*?)(10[^.]*)(\.[^]*)$/.exec(text) ?? [];
  if (!years) return [text];
  return [before, m('a', outsideLink(`${HOMEPAGE_URL}/timeline/`), years), after];
}

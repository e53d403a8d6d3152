/*
 * Draws the popup's button that switches the active tab's theme on or off. The tab and the
 * settings are first reduced to a label, a click action and two flags, and the button is then
 * drawn from these alone. PDFs go their own way: the click flips enableForPDF, while for other
 * pages it calls toggleActiveTab.
 */
import { getURLHostOrProtocol, isPDF, isURLEnabled } from '../../shared/page-eligibility.ts';
import { Button } from '../controls/button.ts';
import type { PageBodyProps } from '../page-props.ts';
import { m } from '../tessaline/index.ts';
import type { Child } from '../tessaline/index.ts';
import { drawHost } from './host-text.ts';
import { canBeListed } from './site-themes.ts';

/** Whether the settings give the page a theme, wherever the content script may run. */
export function isPageEnabled({ data }: Pick<PageBodyProps, 'data'>): boolean {
  const { activeTab, settings, isAllowedFileSchemeAccess } = data;
  return isURLEnabled(activeTab.url, settings, activeTab, isAllowedFileSchemeAccess);
}

interface SiteToggleData {
  urlText: Child;
  onSiteToggleClick: () => void;
  toggleHasEffect: boolean;
  /**
   * Needs both a theme by the settings and an injected tab; a page that is enabled but not
   * injected shows the cross.
   */
  isSiteEnabled: boolean;
}

function getSiteToggleData(props: PageBodyProps): SiteToggleData {
  const { data, actions } = props;
  const { enableForPDF, enableForProtectedPages } = data.settings;
  const { url, isProtected, isInjected } = data.activeTab;
  const isDocument = isPDF(url);
  // canBeListed accepts "file:" pages, so missing file access has to be ruled out apart. A PDF
  // gets past this, as hasSwitch asks for isDocument first.
  const isForbiddenFile = url.startsWith('file:') && !data.isAllowedFileSchemeAccess;
  const hasSwitch = isDocument || (canBeListed(url) && !isForbiddenFile);
  return {
    urlText: isDocument ? 'PDF' : drawHost(getURLHostOrProtocol(url).replace(/^www\./, '')),
    onSiteToggleClick: () =>
      isDocument
        ? actions.changeSettings({ enableForPDF: !enableForPDF })
        : actions.toggleActiveTab(),
    toggleHasEffect:
      hasSwitch && (enableForProtectedPages || !(isProtected || isDocument) || isInjected),
    isSiteEnabled: isPageEnabled(props) && isInjected,
  };
}

export function SiteToggleButton(props: PageBodyProps): Child {
  const { urlText, onSiteToggleClick, toggleHasEffect, isSiteEnabled } = getSiteToggleData(props);
  return m(
    Button,
    {
      'class': [
        'site-toggle',
        { 'site-toggle--active': isSiteEnabled, 'site-toggle--disabled': !toggleHasEffect },
      ],
      'disabled': !toggleHasEffect,
      'aria-pressed': String(isSiteEnabled),
      'onclick': onSiteToggleClick,
    },
    m('span', { class: 'site-toggle__mark' }, m(CheckmarkIcon, { isChecked: isSiteEnabled })),
    ' ',
    m('span', { class: 'site-toggle__url' }, urlText),
  );
}

/**
 * Hidden from screen readers, since aria-pressed on the button tells the same state.
 */
function CheckmarkIcon({ isChecked }: { isChecked: boolean }): Child {
  return m(
    'svg',
    {
      'viewBox': '0 0 8 8',
      'fill': 'none',
      'stroke': 'currentColor',
      'stroke-width': 1.5,
      'stroke-linecap': 'round',
      'stroke-linejoin': 'round',
      'aria-hidden': 'true',
    },
    m('path', { d: isChecked ? 'M1,4.2 L3.2,6.4 L7,1.8' : 'M1,1 L7,7 M7,1 L1,7' }),
  );
}

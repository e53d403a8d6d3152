/*
 * Draws the switch for the current site with a line that tells its state or why it is off. Whether
 * the page is enabled is worked out once and serves both the styling and the wording, so the two
 * agree.
 */
import { isPDF } from '../../../shared/page-eligibility.ts';
import { ControlGroup } from '../../controls/control-group.ts';
import type { PageBodyProps } from '../../page-props.ts';
import { getLocalMessage } from '../../services/local-message.ts';
import { m } from '../../tessaline/index.ts';
import type { Child } from '../../tessaline/index.ts';
import { isPageEnabled, SiteToggleButton } from '../site-toggle.ts';

export function SiteToggleGroup(props: PageBodyProps): Child {
  const isEnabled = isPageEnabled(props);
  return m(
    ControlGroup,
    { class: 'site-toggle-group' },
    m(ControlGroup.Control, { class: 'site-toggle-group__control' }, m(SiteToggleButton, props)),
    m(
      ControlGroup.Description,
      {},
      m(
        'span',
        {
          class: `site-toggle-group__description site-toggle-group__description--${isEnabled ? 'on' : 'off'}`,
          role: 'status',
        },
        getDescription(props, isEnabled),
      ),
    ),
  );
}

/**
 * The order of the checks is the order of precedence, and the first match wins. A page that is
 * both protected and in the dark list is described as protected.
 */
function getDescription({ data }: PageBodyProps, isEnabled: boolean): string {
  const { url, isDarkThemeDetected, isProtected, isInDarkList } = data.activeTab;
  // PDF files have their own pair of texts, so the reasons below are not considered for them.
  if (isPDF(url)) return isEnabled ? 'Enabled for PDF files' : 'Disabled for PDF files';
  // First, as a site that is dark already can be switched on by hand.
  if (isEnabled) return 'Enabled for current website';
  if (isDarkThemeDetected) return 'Dark theme detected on page';
  if (isProtected) return getLocalMessage('page_protected');
  if (isInDarkList) return getLocalMessage('page_in_dark_list');
  return 'Disabled for current website';
}

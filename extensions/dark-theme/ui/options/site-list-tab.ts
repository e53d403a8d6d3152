/*
 * Shows the list of exceptions to the default: disabledFor when sites are enabled by default, else
 * enabledFor. The sites go down to SiteList, whose edits come back as a whole new list and are
 * sent under the same setting they were read from. Entries that also stand in slowSites are named
 * in a notice above.
 */
import type { PageBodyProps } from '../page-props.ts';
import { m } from '../tessaline/index.ts';
import type { Child } from '../tessaline/index.ts';
import { ClearSiteList } from './clear-site-list.ts';
import { SiteList } from './site-list.ts';

export function SiteListTab(props: PageBodyProps): Child {
  const { settings, slowSites } = props.data;
  const { enabledByDefault, enabledFor, disabledFor } = settings;
  const sites = enabledByDefault ? disabledFor : enabledFor;
  const ignoredSites = sites.filter((site) => slowSites.includes(site));
  return m(
    'div',
    { class: 'settings-tab site-list-tab' },
    m(
      'label',
      { class: 'site-list-tab__label' },
      enabledByDefault ? 'Disable on these websites' : 'Enable on these websites',
    ),
    ignoredSites.length > 0
      ? m(
          'p',
          { class: 'site-list-tab__ignored' },
          `Ignored, because it takes too long to match: ${ignoredSites.join(', ')}`,
        )
      : null,
    m(SiteList, {
      // Edits of the one list must not end up in the other.
      key: enabledByDefault,
      siteList: sites,
      // The list replaces the stored one, so it must go to the setting that was drawn.
      onChange: (newSites) =>
        props.actions.changeSettings(
          enabledByDefault ? { disabledFor: newSites } : { enabledFor: newSites },
        ),
    }),
    m(ClearSiteList, props),
  );
}

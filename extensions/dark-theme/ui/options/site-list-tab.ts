import type { PageBodyProps } from '../page-props.ts';
import { m } from '../tessaline/index.ts';
import type { Child } from '../tessaline/index.ts';
import { ClearSiteList } from './clear-site-list.ts';
import { SiteList } from './site-list.ts';

export function SiteListTab(props: PageBodyProps): Child {
  const { enabledByDefault, enabledFor, disabledFor } = props.data.settings;
  return m(
    'div',
    { class: 'settings-tab site-list-tab' },
    m(
      'label',
      { class: 'site-list-tab__label' },
      enabledByDefault ? 'Disable on these websites' : 'Enable on these websites',
    ),
    m(SiteList, {
      // Edits of the one list must not end up in the other.
      key: enabledByDefault,
      siteList: enabledByDefault ? disabledFor : enabledFor,
      onChange: (sites) =>
        props.actions.changeSettings(
          enabledByDefault ? { disabledFor: sites } : { enabledFor: sites },
        ),
    }),
    m(ClearSiteList, props),
  );
}

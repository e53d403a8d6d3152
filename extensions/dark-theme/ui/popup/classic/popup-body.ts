/*
 * Lays out the whole popup: header, tabs, footer and the drawers at both edges. A store that
 * belongs to the component holds which tab and drawers are open, and handlers write to it through
 * `change`, which also redraws. Settings and news come in through `props` and are changed only
 * through `actions`. After a render a timer may be started that opens the news drawer unasked.
 */
import type { NewsItemRecord } from '../../../shared/ui-data.ts';
import { PopupTabPanel } from '../../controls/popup-tab-panel.ts';
import { getLocalMessage } from '../../services/local-message.ts';
import { getComponentContext, m } from '../../tessaline/index.ts';
import type { Child } from '../../tessaline/index.ts';
import { Loader } from '../loader.ts';
import { isFresh, SLIDE_IN_DELAY } from '../news.ts';
import type { PopupProps } from '../popup-props.ts';
import { AnniversaryBlock, isAnniversary } from './anniversary.ts';
import { MoreToggleSettings } from './automation-drawer.ts';
import { FilterSettings } from './filter-tab.ts';
import { Footer } from './footer.ts';
import { Header } from './header.ts';
import { MobileLinks } from './mobile-links.ts';
import { MoreSettings } from './more-tab.ts';
import { NewsGroup } from './news-drawer.ts';
import { MoreSiteSettings } from './site-drawer.ts';
import { SiteListSettings } from './site-list-tab.ts';

/**
 * Serves as key in `tabLabels` and `tabs` and is compared with `activeTab`, so it must be the same
 * text in all three. It is not what the user reads: the label is translated.
 */
const SITE_LIST_TAB = 'Site list';

/** One drawer below the header and one above the footer may be open. */
interface ClassicStore {
  /**
   * One of the keys of `tabs` below.
   */
  activeTab: string;
  /**
   * One field holds the name for the pair, so opening one drawer closes the other without further
   * code.
   */
  topDrawer: 'site' | 'automation' | null;
  bottomDrawer: 'news' | 'mobile' | null;
  /**
   * Set by the first toggle of the news, by hand or by the timer, and not reset afterwards. So the
   * news come unasked once at most.
   */
  didNewsSlideIn: boolean;
  /** The news came by themselves. */
  isUnasked: boolean;
  timer?: ReturnType<typeof setTimeout>;
}

export function ClassicPopupBody(props: PopupProps): Child {
  const { data, actions } = props;
  const context = getComponentContext()!;
  const store = context.getStore<ClassicStore>({
    activeTab: 'Filter',
    topDrawer: null,
    bottomDrawer: null,
    didNewsSlideIn: false,
    isUnasked: false,
  });
  const unread = data.news.filter(({ read }) => !read);
  // The first unread item decides for all. If it is fresh, every unread item counts, old ones too:
  // one fresh and two old make 3. If it is too old the count is 0, which also keeps the drawer
  // from sliding in.
  const unreadCount = unread[0] && isFresh(unread[0]) ? unread.length : 0;

  // Changes the store in place, so that the timer, which was set up in an earlier render, reads
  // current values. Writing alone would show nothing, hence the refresh.
  function change(changes: Partial<ClassicStore>): void {
    Object.assign(store, changes);
    context.refresh();
  }

  function toggleTopDrawer(name: 'site' | 'automation'): void {
    change({ topDrawer: store.topDrawer === name ? null : name });
  }

  // Callers may pass items that are read already. Those are left out, and without any unread one
  // no action is sent.
  function onNewsOpen(...items: NewsItemRecord[]): void {
    const ids = items.filter(({ read }) => !read).map(({ id }) => id);
    if (ids.length > 0) actions.markNewsAsRead(ids);
  }

  // Closing marks all unread news as read, including those beyond the ones drawn; opening marks
  // none. Each toggle sets `isUnasked` anew, so a click clears what the timer has set.
  function toggleNews(isUnasked = false): void {
    const isOpen = store.bottomDrawer === 'news';
    if (isOpen) onNewsOpen(...unread);
    change({ bottomDrawer: isOpen ? null : 'news', didNewsSlideIn: true, isUnasked });
  }

  function toggleMobileLinks(): void {
    change({ bottomDrawer: store.bottomDrawer === 'mobile' ? null : 'mobile' });
  }

  // The news are due if fetching is on, the first item is unread and the unread ones count as
  // fresh. `??=` keeps later renders from starting a second timer. The store is asked again when
  // the time is up: who has opened the news within the delay would otherwise see them closed by
  // this toggle.
  context.onRender(() => {
    const isDue = data.settings.fetchNews && data.news[0] && !data.news[0].read && unreadCount > 0;
    if (!isDue || store.didNewsSlideIn) return;
    store.timer ??= setTimeout(() => store.didNewsSlideIn || toggleNews(true), SLIDE_IN_DELAY);
  });
  // Without this the timer could still toggle the drawer of a body that is gone.
  context.onRemove(() => clearTimeout(store.timer));

  return m(
    'body',
    { class: { 'ext-disabled': !data.isEnabled, 'ext-tall': isAnniversary(data) } },
    m(Loader, { complete: true }),
    m(Header, {
      ...props,
      onMoreSiteSettingsClick: () => toggleTopDrawer('site'),
      onMoreToggleSettingsClick: () => toggleTopDrawer('automation'),
    }),
    m(
      'main',
      { inert: !data.isEnabled },
      m(PopupTabPanel, {
        activeTab: store.activeTab,
        onSwitchTab: (activeTab) => change({ activeTab }),
        tabLabels: {
          Filter: getLocalMessage('filter'),
          [SITE_LIST_TAB]: getLocalMessage('site_list'),
          More: getLocalMessage('more'),
        },
        tabs: {
          Filter: m(FilterSettings, props, isAnniversary(data) ? m(AnniversaryBlock) : null),
          [SITE_LIST_TAB]: m(SiteListSettings, {
            ...props,
            isFocused: store.activeTab === SITE_LIST_TAB,
          }),
          More: m(MoreSettings, props),
        },
      }),
    ),
    m(Footer, {
      openDrawer: store.bottomDrawer,
      unreadCount,
      // Wrapped so that no argument of the click can be taken for `isUnasked`. `toggleMobileLinks`
      // has no parameters and is passed as it is.
      onNewsClick: () => toggleNews(),
      onMobileClick: toggleMobileLinks,
    }),
    m(NewsGroup, {
      news: data.news,
      expanded: store.bottomDrawer === 'news',
      isUnasked: store.isUnasked,
      onNewsOpen,
      onClose: () => toggleNews(),
    }),
    m(MobileLinks, { expanded: store.bottomDrawer === 'mobile', onClose: toggleMobileLinks }),
    m(MoreSiteSettings, {
      ...props,
      isExpanded: store.topDrawer === 'site',
      onClose: () => toggleTopDrawer('site'),
    }),
    m(MoreToggleSettings, {
      ...props,
      isExpanded: store.topDrawer === 'automation',
      onClose: () => toggleTopDrawer('automation'),
    }),
  );
}

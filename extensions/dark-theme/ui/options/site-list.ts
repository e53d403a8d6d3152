import { ControlGroup } from '../controls/control-group.ts';
import { pressByKey } from '../controls/key-presses.ts';
import { showText, TextBox } from '../controls/text-box.ts';
import { VirtualScroll } from '../controls/virtual-scroll.ts';
import { getComponentContext, m } from '../tessaline/index.ts';
import type { Child } from '../tessaline/index.ts';
import {
  commitRow,
  MAX_WAIT,
  removeRow,
  updateShownSites,
  type ShownSites,
  type SiteListEdit,
} from './site-list-edits.ts';

export interface SiteListProps {
  siteList: string[];
  /** Gets the whole new list. */
  onChange: (sites: string[]) => void;
}

interface SiteListStore {
  shown: ShownSites;
  /** The row that takes the focus once it is drawn; -1 for none. */
  shouldFocusAtIndex: number;
}

/** One text box for each site, and an empty one for the next. */
export function SiteList({ siteList, onChange }: SiteListProps): Child {
  const context = getComponentContext()!;
  const store = context.getStore<SiteListStore>({
    shown: { sites: siteList, sentAt: null },
    shouldFocusAtIndex: siteList.length,
  });
  store.shown = updateShownSites(store.shown, siteList, Date.now());
  const { sites } = store.shown;

  function apply({ sites: newSites, focusedRow }: SiteListEdit, isFocusDue: boolean): void {
    store.shown = { sites: newSites, sentAt: Date.now() };
    if (isFocusDue) store.shouldFocusAtIndex = focusedRow;
    onChange([...newSites]);
    context.refresh();
    // What the background refused goes then. The clock may lag behind the timer.
    setTimeout(context.refresh, MAX_WAIT + 50);
  }

  function commit(box: HTMLInputElement, row: number): void {
    const edit = commitRow(store.shown.sites, row, box.value);
    // Who left the box by going to another is typing there.
    if (edit) apply(edit, box === document.activeElement);
    else context.refresh();
  }

  function drawRow(site: string, row: number): Child {
    return m(
      'div',
      { class: 'site-list__item' },
      m(TextBox, {
        'class': 'site-list__textbox',
        'value': site,
        'placeholder': 'example.com/path',
        'aria-label': site || 'New website',
        'inputmode': 'url',
        'autocorrect': 'off',
        'enterkeyhint': 'done',
        'onchange': ({ currentTarget }: Event & { currentTarget: HTMLInputElement }) =>
          commit(currentTarget, row),
        'onrender': (box: HTMLInputElement) => {
          showText(box, site);
          if (row !== store.shouldFocusAtIndex) return;
          store.shouldFocusAtIndex = -1;
          box.focus();
        },
      }),
      site &&
        m('span', {
          'class': 'glyph site-list__item__remove',
          'role': 'button',
          'tabindex': 0,
          'aria-label': `Remove ${site}`,
          'onclick': () => apply(removeRow(store.shown.sites, row), true),
          'onkeydown': pressByKey,
        }),
    );
  }

  return m(
    ControlGroup,
    { class: 'site-list-group' },
    m(
      ControlGroup.Control,
      { class: 'site-list-group__control' },
      m(
        'div',
        { class: 'site-list' },
        m(VirtualScroll, {
          root: m('div', { class: 'site-list__v-scroll-root' }),
          items: [...sites, ''].map(drawRow),
          scrollToIndex: store.shouldFocusAtIndex,
        }),
      ),
    ),
    m(
      ControlGroup.Description,
      { class: 'site-list-group__description' },
      'Type in the domain name and press Enter',
    ),
  );
}

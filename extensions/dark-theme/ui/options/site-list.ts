import { ControlGroup } from '../controls/control-group.ts';
import { pressByKey } from '../controls/key-presses.ts';
import { showText, TextBox } from '../controls/text-box.ts';
import { VirtualScroll } from '../controls/virtual-scroll.ts';
import { getComponentContext, isBeingTyped, m } from '../tessaline/index.ts';
import type { Child } from '../tessaline/index.ts';
import {
  MAX_WAIT,
  removeSite,
  replaceSite,
  updateKnownSites,
  type KnownSites,
  type SiteListEdit,
} from './site-list-edits.ts';

export interface SiteListProps {
  siteList: string[];
  /** Gets the whole new list. */
  onChange: (sites: string[]) => void;
}

interface SiteListStore {
  known: KnownSites;
  drawnSites: readonly string[];
  /** The row that takes the focus once it is drawn; -1 for none. */
  shouldFocusAtIndex: number;
  /** Whose removal the mouse or finger has begun. */
  pressedSite: string;
}

/** One text box for each site, and an empty one for the next. */
export function SiteList({ siteList, onChange }: SiteListProps): Child {
  const context = getComponentContext()!;
  const store = context.getStore<SiteListStore>({
    known: { sites: siteList, sentAt: null },
    drawnSites: siteList,
    shouldFocusAtIndex: siteList.length,
    pressedSite: '',
  });
  store.known = updateKnownSites(store.known, siteList, Date.now());
  // Another page's change must not move the row that is being typed in, or take it away.
  if (!isBeingTyped(document.activeElement!)) store.drawnSites = store.known.sites;

  function apply({ sites: newSites, focusedRow }: SiteListEdit, isFocusDue: boolean): void {
    store.known = { sites: newSites, sentAt: Date.now() };
    if (isFocusDue) store.shouldFocusAtIndex = focusedRow;
    onChange([...newSites]);
    context.refresh();
    // What the background refused goes then. The clock may lag behind the timer.
    setTimeout(context.refresh, MAX_WAIT + 50);
  }

  function commit(box: HTMLInputElement, oldSite: string): void {
    const edit = replaceSite(store.known.sites, oldSite, box.value);
    if (!edit) return context.refresh();
    // The press on a site's cross ends the typing in its box first.
    if (store.pressedSite === oldSite) store.pressedSite = box.value.trim();
    // Who left the box by going to another is typing there.
    apply(edit, box === document.activeElement);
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
          commit(currentTarget, site),
        'onrender': (box: HTMLInputElement) => {
          showText(box, site);
          if (row !== store.shouldFocusAtIndex) return;
          store.shouldFocusAtIndex = -1;
          box.focus();
        },
      }),
      site && drawRemoveMark(site),
    );
  }

  function drawRemoveMark(site: string): Child {
    return m('span', {
      'class': 'glyph site-list__item__remove',
      'role': 'button',
      'tabindex': 0,
      'aria-label': `Remove ${site}`,
      'onmousedown': () => (store.pressedSite = site),
      'onclick': ({ detail }: MouseEvent) => {
        // The press may have ended the emptying of a row above, which moves the rows. Only keys give
        // a click without a press.
        const removedSite = detail > 0 ? store.pressedSite : site;
        apply(removeSite(store.known.sites, removedSite), true);
      },
      'onkeydown': pressByKey,
    });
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
          items: [...store.drawnSites, ''].map(drawRow),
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

/*
 * Draws the editor for a data file fix by fix: a search box, the list of matching fixes and, below
 * it, either the open fix or the button for a new one. The list lives in the component's store and
 * is read anew when the file's text changes. Applying, deleting and creating alter this list first
 * and then send the whole file, written from it. Drafts are kept apart by sites and are brought
 * into line along the way.
 */
import { findFixFault } from '../../shared/site-fixes/fix-check.ts';
import type { SiteFixRecord } from '../../shared/site-fixes/records.ts';
import { Button } from '../controls/button.ts';
import { TextBox } from '../controls/text-box.ts';
import { VirtualScroll } from '../controls/virtual-scroll.ts';
import { Draft, getDraftedSites } from '../drafts.ts';
import { getComponentContext, m } from '../tessaline/index.ts';
import type { Child } from '../tessaline/index.ts';
import { ConfigEditor } from './config-editor.ts';
import type { DevToolsProps, FixFile } from './devtools-props.ts';
import { takeOverChanges } from './fix-changes.ts';
import { searchFixes, updateFixList, type FixList } from './fix-list.ts';
import { isSitePattern } from './new-fixes.ts';

interface PerSiteStore<Fix extends SiteFixRecord> extends FixList<Fix> {
  search: string;
  /** Counts the openings of fixes: each has an editor of its own. */
  openings: number;
  /**
   * Set when the box is rendered, so that a refused new fix can give the focus back to it.
   */
  searchBox: HTMLInputElement | null;
}

export function PerSiteConfigEditor<Fix extends SiteFixRecord>(
  props: DevToolsProps & FixFile<Fix>,
): Child {
  const { devtools, actions, type, parse, format, create } = props;
  const context = getComponentContext()!;
  const store = context.getStore<PerSiteStore<Fix>>({
    text: null,
    fixes: [],
    currentFix: null,
    search: '',
    openings: 0,
    searchBox: null,
  });
  // Runs with each draw but leaves the list alone while the text is the same, so changes made
  // below stay visible until new text arrives. It can replace the open fix, which is why that is
  // read afterwards.
  updateFixList(store, devtools[type], parse, getDraftedSites(type));
  const { currentFix } = store;

  function sendFixes(): Promise<void> {
    // Fixes without a command stay in the list but are left out of the text.
    const text = format(store.fixes.filter(isFilledIn));
    const fileDraft = new Draft(type);
    // What was typed in the whole file before must not undo this when it is applied.
    if (fileDraft.text !== null) {
      // The properties still hold the text from before this change, which is what the draft is
      // compared with. If only a.com differs, its fix in the draft is replaced, and what was typed
      // for b.com stays.
      fileDraft.keep(takeOverChanges(fileDraft.text, devtools[type], text));
    }
    return actions.applyDevFixes(type, text);
  }

  function open(fix: Fix | null): void {
    store.currentFix = fix;
    // The number is the editor's key, so another fix gets a new editor rather than the state of
    // the last one.
    store.openings++;
    context.refresh();
  }

  function search({ currentTarget }: Event & { currentTarget: HTMLInputElement }): void {
    // Phone keyboards add a space.
    store.search = currentTarget.value.trim();
    // The open fix is closed, as it may not match the new search.
    open(null);
  }

  async function applyFix(text: string): Promise<void> {
    // Checked before anything is altered: a faulty text leaves the list and the draft as they
    // were.
    const fault = findFixFault(type, text);
    if (fault) throw new Error(fault);
    const [newFix] = parse(text);
    // There is one, since the editor that calls this is drawn only for an open fix. The new fix
    // takes its place in the list, found by identity and not by sites, which may have been edited.
    const oldFix = store.currentFix!;
    store.fixes = store.fixes.map((fix) => (fix === oldFix ? newFix! : fix));
    store.currentFix = newFix!;
    // It may be for other sites now, and then nothing is left for the old ones.
    const draft = new Draft(type, oldFix.url);
    // A draft that stayed would put its sites back into the list. After a.com is changed to b.com,
    // a.com would stand there again as a fix without commands.
    draft.drop();
    try {
      await sendFixes();
    } catch (error) {
      // What was typed is kept under the old sites, and the error goes on to the caller.
      draft.keep(text);
      throw error;
    }
  }

  function deleteFix(): void {
    // Must come before the closing, which clears the fix that is compared here.
    store.fixes = store.fixes.filter((fix) => fix !== store.currentFix);
    open(null);
    sendFixes().catch(console.error);
  }

  function createFix(): void {
    if (!isSitePattern(store.search)) {
      // The search can't stand as a site, so nothing is created and the user can go on typing.
      store.searchBox!.focus();
      return;
    }
    const fix = create(store.search);
    store.fixes = [...store.fixes, fix];
    // Opened before it is sent, so that the editor doesn't wait for the background.
    open(fix);
    sendFixes().catch(console.error);
  }

  return m(
    'div',
    { class: 'config-editor-per-site' },
    m(
      'div',
      { class: 'config-editor-per-site__search-wrapper' },
      m(TextBox, {
        'class': 'config-editor-per-site__search-input js-search',
        'placeholder': 'Search by URL',
        'aria-label': 'Search by URL',
        'inputmode': 'url',
        'autocorrect': 'off',
        'enterkeyhint': 'done',
        'oninput': search,
        'onrender': (box: HTMLInputElement) => (store.searchBox = box),
      }),
    ),
    m(VirtualScroll, {
      root: m('div', { class: 'config-editor-per-site__urls' }),
      items: searchFixes(store.fixes, store.search).map((fix) =>
        m(
          Button,
          {
            'class': [
              'config-editor-per-site__url',
              { 'config-editor-per-site__url--active': fix === currentFix },
            ],
            'aria-pressed': String(fix === currentFix),
            'onclick': () => open(fix === currentFix ? null : fix),
          },
          fix.url.join(' '),
        ),
      ),
    }),
    currentFix
      ? m(ConfigEditor, {
          key: store.openings,
          record: devtools,
          text: format([currentFix]),
          draft: new Draft(type, currentFix.url),
          apply: applyFix,
          // Resets the whole data file, not just the open fix.
          reset: () => actions.resetDevFixes(type),
          delete: deleteFix,
        })
      : m(
          'div',
          { class: 'config-editor-per-site__add-fix' },
          m(
            Button,
            { class: 'config-editor-per-site__add-fix__button', onclick: createFix },
            'Create new fix',
          ),
          m(
            'p',
            { class: 'config-editor-per-site__add-fix__description' },
            'Search for an ',
            m('b', null, 'existing fix'),
            ' or enter a ',
            m('b', null, 'domain name'),
            m('br'),
            'for a new fix and click ',
            m('b', null, 'Create'),
          ),
        ),
  );
}

/** New static themes begin without a command, and no file may hold such a fix. */
function isFilledIn(fix: SiteFixRecord): boolean {
  // The sites are one key, so a record needs at least one more to count.
  return Object.keys(fix).length > 1;
}

/*
 * Lists the public glossaries in a dialog with a search field and imports one at the press of its
 * button. Loading turns the index into rows, and a search then picks among these rows without
 * loading or building anything. Each row runs its own import and shows progress and result in its
 * button. The refresh button loads again and asks for a new index.
 */
import { createButton, createElement } from '../../core/create-element.ts';
import { createIcon } from '../../core/icons.ts';
import { importOnlineGlossary } from '../../translation/glossary/online-glossaries.ts';
import { openDialog } from '../dialog.ts';
import {
  createLoadingMark,
  createMessage,
  createSearchField,
  createSpinner,
  openInNewTab,
} from './glossary-dialog-parts.ts';
import styles from './glossary-dialogs.css';
import {
  GLOSSARY_LIBRARY_PAGE_URL,
  loadLibraryIndex,
  type GlossaryLibraryEntry,
} from './library-index.ts';

const RESULT_MS = 1500;

/** Shows the public glossaries, each of which a press imports. */
export function openOnlineLibraryModal(): void {
  const { box, input } = createSearchField('lib-search-input');
  const dialog = openDialog({
    overlayId: 'ao3-library-modal-overlay',
    modalId: 'ao3-library-modal',
    title: '在线术语库',
    header: [box],
    body: [],
    bodyId: 'lib-container',
    styles,
    buttons: [
      { id: 'lib-btn-close', text: '关闭', role: 'cancel', press: ({ close }) => close() },
      {
        id: 'lib-btn-visit',
        text: '访问',
        role: 'visit',
        press: () => openInNewTab(GLOSSARY_LIBRARY_PAGE_URL),
      },
      { id: 'lib-btn-refresh', text: '刷新', role: 'refresh', press: () => void load(true) },
    ],
  });
  // openDialog may return nothing, and then there is no body to fill and no reason to load.
  if (!dialog) return;
  const { body } = dialog;

  // Rows outlive a search, so that a running import stays to be seen.
  let rows: { entry: GlossaryLibraryEntry; row: HTMLElement }[] = [];
  // Puts the matching rows themselves into the body, not copies, so their buttons keep their state
  // and listeners. With no match, a message takes their place.
  const showMatches = () => {
    const filter = input.value.trim().toLowerCase();
    const matches = rows.filter(({ entry }) => isMatch(entry, filter)).map(({ row }) => row);
    body.replaceChildren(...(matches.length > 0 ? matches : [createMessage('未找到匹配的术语表')]));
  };
  const load = async (hasToBeNew: boolean) => {
    body.replaceChildren(createLoadingMark());
    try {
      const entries = await loadLibraryIndex(hasToBeNew);
      // A load builds new rows, so button states from before a refresh are not carried over.
      rows = entries.map((entry) => ({ entry, row: createRow(entry) }));
      showMatches();
    } catch (error) {
      // Without this, typing after a failed refresh would bring back the rows of the earlier list.
      rows = [];
      body.replaceChildren(createMessage((error as Error).message));
    }
  };
  input.addEventListener('input', showMatches);
  void load(false);
}

function isMatch({ name, maintainer, tags }: GlossaryLibraryEntry, filter: string): boolean {
  // The filter has to be in lower case already: "moon" finds a tag "Moonlight". An empty filter is
  // contained in any text, so it lets through each entry with a name, maintainer or tag that is
  // not empty.
  return [name, maintainer, ...tags].some(
    (text) => text !== '' && text.toLowerCase().includes(filter),
  );
}

function createRow({ name, url }: GlossaryLibraryEntry): HTMLElement {
  const button = createButton({ className: 'ao3-icon-btn', title: '导入' }, createIcon('download'));
  button.addEventListener('click', () => void importFromRow(url, button));
  return createElement(
    'div',
    { className: 'lib-item' },
    createElement('span', { title: name }, name),
    button,
  );
}

async function importFromRow(address: string, button: HTMLButtonElement): Promise<void> {
  button.disabled = true;
  button.replaceChildren(createSpinner());
  // The import is asked to be silent because the row's own icon tells how it ended.
  const { success } = await importOnlineGlossary(address, { silent: true });
  button.replaceChildren(createIcon(success ? 'success' : 'error'));
  // The result icon stays for 1.5 seconds. The button is disabled from the press until then, so a
  // second press cannot start the same import meanwhile.
  setTimeout(() => {
    button.replaceChildren(createIcon('download'));
    button.disabled = false;
  }, RESULT_MS);
}

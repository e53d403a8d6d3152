/*
 * Opens a dialog with the text of an online glossary, a search in it and buttons to visit its page
 * or give feedback. The dialog appears at once with a loading mark, and the text follows from the
 * stored copy or a download. A glossary whose metadata forbids a preview closes the dialog again
 * and leaves a notice. Failures are shown in place of the text.
 */
import { createElement } from '../../core/create-element.ts';
import { debounce } from '../../core/timing.ts';
import { parseGlossaryUrl } from '../../translation/glossary/addresses.ts';
import { fetchWithFallback, passByCaches } from '../../translation/glossary/download.ts';
import { GitHubStatusManager } from '../../translation/glossary/issue-page-status.ts';
import {
  GLOSSARY_RAW_TEXT_CACHE_KEY,
  readMetadata,
  storeForAddress,
} from '../../translation/glossary/stores.ts';
import { openDialog, type DialogButton } from '../dialog.ts';
import {
  createLoadingMark,
  createMessage,
  createSearchField,
  openInNewTab,
  showNotice,
} from './glossary-dialog-parts.ts';
import styles from './glossary-dialogs.css';
import { giveFeedback } from './glossary-feedback.ts';
import { TextSearch } from './text-search.ts';

const SEARCH_DELAY_MS = 300;

/** Shows the file of an online glossary, and leads to its maintainer. */
export function openGlossaryViewModal(address: string): void {
  // This is null for an address that is no known glossary address. Then there is no visit button
  // and no status check, though a stored text can still be shown.
  const location = parseGlossaryUrl(address);
  const { box, input } = createSearchField('gv-search-input');
  const text = createElement('div', { id: 'gv-text' }, createLoadingMark());
  const search = new TextSearch(text);
  const visit: DialogButton[] = location
    ? [
        {
          id: 'gv-btn-visit',
          text: '访问',
          role: 'visit',
          press: () => openInNewTab(location.visitUrl),
        },
      ]
    : [];
  const dialog = openDialog({
    overlayId: 'ao3-glossary-view-overlay',
    modalId: 'ao3-glossary-view-modal',
    title: '查看术语表',
    header: [box, ...search.controls],
    body: [text],
    bodyId: 'gv-container',
    styles,
    buttons: [
      { id: 'gv-btn-cancel', text: '关闭', role: 'cancel', press: ({ close }) => close() },
      ...visit,
      {
        id: 'gv-btn-action',
        text: '反馈',
        role: 'feedback',
        press: (_dialog, button) => void giveFeedback(address, button),
      },
    ],
  });
  if (!dialog) return;

  // So that the press on "反馈" need not wait for it.
  if (location) void GitHubStatusManager.check(location.owner, location.repo);
  // Searching waits for a pause of 300 ms in typing, so a long text is not searched at each key.
  input.addEventListener(
    'input',
    debounce(() => search.search(input.value.trim()), SEARCH_DELAY_MS),
  );
  const show = async () => {
    try {
      const content = await loadText(address);
      // The reader may close the dialog while the text is loading. The notice below would
      // otherwise still come up after it is gone.
      if (dialog.signal.aborted) return;
      // Only an explicit false forbids the preview; a glossary without metadata or without this
      // field is shown.
      if (readMetadata()[address]?.visibility === false) {
        // Closed first, so that the notice does not appear on top of an empty dialog.
        dialog.close();
        await showNotice('此术语表暂未开放预览。');
      } else {
        search.show(content);
      }
    } catch (error) {
      text.replaceChildren(createMessage(`获取内容失败 (${(error as Error).message})`));
    }
  };
  void show();
}

async function loadText(address: string): Promise<string> {
  // The stored texts form one record keyed by address. An empty text counts as missing and is
  // fetched again.
  const stored = GM_getValue<Record<string, string>>(GLOSSARY_RAW_TEXT_CACHE_KEY, {})[address];
  if (stored) return stored;
  // A restored backup may name any address.
  if (!parseGlossaryUrl(address)) throw new Error('链接格式不正确');
  const { responseText } = await fetchWithFallback(passByCaches(address));
  // The next viewing finds the text here and needs no request; a stored text is returned above
  // without asking whether it is still current.
  storeForAddress(GLOSSARY_RAW_TEXT_CACHE_KEY, address, responseText);
  return responseText;
}

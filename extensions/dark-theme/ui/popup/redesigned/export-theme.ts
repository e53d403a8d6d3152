/*
 * Draws a button that saves the active tab's generated style sheet as a file. The request goes to
 * the page by tabs.sendMessage, but the style sheet comes back as a separate runtime message, so a
 * temporary listener joins the two halves. It removes itself once the matching answer has arrived.
 */
import { MessageTypeCStoUI, MessageTypeUItoCS } from '../../../shared/messages.ts';
import type { MessageCStoUI, MessageUItoCS } from '../../../shared/messages.ts';
import { getURLHostOrProtocol } from '../../../shared/page-eligibility.ts';
import type { ActiveTabInfoRecord } from '../../../shared/ui-data.ts';
import { Button } from '../../controls/button.ts';
import type { PageBodyProps } from '../../page-props.ts';
import { saveFile } from '../../services/save-file.ts';
import { m } from '../../tessaline/index.ts';
import type { Child } from '../../tessaline/index.ts';

/** Not every browser names the document. */
type Sender = browser.runtime.MessageSender & { documentId?: string };

export function ExportTheme({ data }: PageBodyProps): Child {
  return m(
    Button,
    { class: 'export-theme-button', onclick: () => void exportTheme(data.activeTab) },
    'Export Dynamic Theme',
  );
}

/** Has the tab's page send the style sheet that its theme comes to, and saves it. */
async function exportTheme({ id, documentId }: ActiveTabInfoRecord): Promise<void> {
  // Without a tab id there is no page to ask.
  if (id === null) return;

  function saveAnswer({ type, data }: MessageCStoUI, sender: Sender): void {
    // Other tabs may send messages meanwhile. The document id is compared only where the browser
    // gives one; elsewhere the tab id has to do.
    const isFromPage =
      sender.tab?.id === id && (!sender.documentId || sender.documentId === documentId);
    if (type !== MessageTypeCStoUI.EXPORT_CSS_RESPONSE || !isFromPage) return;
    browser.runtime.onMessage.removeListener(saveAnswer);
    const host = getURLHostOrProtocol(sender.tab!.url!).replace(/[^a-z0-9-]/g, '-');
    saveFile(`Noctilumen-${host}.css`, data);
  }

  // Listening starts before the request goes out, so that a quick answer is not missed.
  browser.runtime.onMessage.addListener(saveAnswer);
  const request: MessageUItoCS = { type: MessageTypeUItoCS.EXPORT_CSS };
  try {
    // Frame 0 is the top document of the tab; its subframes are not asked.
    await browser.tabs.sendMessage(id, request, { frameId: 0 });
  } catch {
    // The page has gone.
    browser.runtime.onMessage.removeListener(saveAnswer);
  }
}

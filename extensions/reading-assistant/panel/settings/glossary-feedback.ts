/*
 * Finds the feedback channel of a glossary and picks a way to reach it by its form: an issue page,
 * a web page, a mail or text to copy. The glossary's own metadata comes first, then the stored
 * library list. A channel on GitHub, or none, leads to the repository's issue page if that is
 * usable, with the channel itself as second choice.
 */
import { Logger } from '../../core/logger.ts';
import { parseGlossaryUrl } from '../../translation/glossary/addresses.ts';
import { GitHubStatusManager } from '../../translation/glossary/issue-page-status.ts';
import { readMetadata } from '../../translation/glossary/stores.ts';
import { askToConfirm } from '../confirm-dialog.ts';
import { openInNewTab, showNotice } from './glossary-dialog-parts.ts';
import { readStoredIndex } from './library-index.ts';

const CODE_HOST_ADDRESS = /^https?:\/\/github\.com\//i;
const WEB_ADDRESS = /^https?:\/\//i;
const MAIL_ADDRESS = /^[^\s@]+@[^\s@]+\.[^\s@]+$/;

/** Takes the reader to where a glossary's maintainer wants to hear from them. */
export async function giveFeedback(address: string, button: HTMLButtonElement): Promise<void> {
  // An empty entry in the metadata counts as none, so the library is asked then too.
  const channel = readMetadata()[address]?.feedback || findInLibrary(address);
  if (!channel || CODE_HOST_ADDRESS.test(channel)) {
    await openIssuePage(address, channel, button);
  } else if (WEB_ADDRESS.test(channel)) {
    openInNewTab(channel);
  } else if (MAIL_ADDRESS.test(channel)) {
    // The parts around the "@" are encoded separately to keep that sign itself, of which the
    // pattern allows exactly one. A local part "a?b" becomes "a%3Fb"; a bare "?" would begin the
    // mail's header fields.
    window.location.href = `mailto:${channel.split('@').map(encodeURIComponent).join('@')}`;
  } else {
    await offerToCopy(channel);
  }
}

/**
 * Looks only at the stored list and downloads nothing. A list that cannot be read counts as no
 * feedback.
 */
function findInLibrary(address: string): string {
  try {
    return readStoredIndex()?.find(({ url }) => url === address)?.feedback ?? '';
  } catch {
    Logger.warn('System', '解析在线术语库缓存失败');
    return '';
  }
}

/** Opens the repository's page for new issues, or else the given one. */
async function openIssuePage(
  address: string,
  otherPage: string,
  button: HTMLButtonElement,
): Promise<void> {
  const location = parseGlossaryUrl(address);
  // A known status needs no waiting, so no tab has to be opened ahead of the answer.
  const hasToAsk =
    location !== null && GitHubStatusManager.getSync(location.owner, location.repo) === null;
  // One that opened only after the answer would be taken for a pop-up.
  const tab = hasToAsk ? window.open('about:blank', '_blank') : null;
  // The link back is cut by hand because window.open with "noopener" returns null, and the tab is
  // still needed to receive its page.
  if (tab) tab.opener = null;
  const text = button.textContent;
  button.disabled = true;
  button.textContent = '检测中...';
  const isUsable = location && (await GitHubStatusManager.check(location.owner, location.repo));
  button.textContent = text;
  button.disabled = false;

  const page = isUsable ? location.feedbackUrl : otherPage;
  if (page && tab) {
    // Replacing keeps the blank page out of the tab's history. If no tab was opened ahead, or the
    // browser refused it, the page opens in the ordinary way below.
    tab.location.replace(page);
  } else if (page) {
    openInNewTab(page);
  } else {
    // Without a page to show, the blank tab must not be left behind.
    tab?.close();
    await showNotice('该术语表维护者暂未提供反馈方式。');
  }
}

async function offerToCopy(channel: string): Promise<void> {
  const message = `该术语表维护者提供的反馈方式如下：\n\n${channel}\n\n您可点击 “确定” 将其复制到剪贴板。`;
  if (!(await askToConfirm(message))) return;
  try {
    await navigator.clipboard.writeText(channel);
  } catch (error) {
    console.error('复制反馈方式失败:', error);
  }
}
